import { frameTouched } from './activity'
import { after } from './timers'

interface Chime {
  /** Pitches in hertz; 0 is a rest. */
  notes: number[]
  /** Seconds from one note to the next. */
  step: number
  times: number
}

const sounds: Record<string, Chime> = {
  sound1: { notes: [988, 784, 0, 0], step: 0.3, times: 2 },
  sound2: { notes: [1319, 1319, 1319, 0, 0, 0], step: 0.13, times: 4 },
  sound3: { notes: [784, 988, 1175, 1568, 0, 0, 0], step: 0.16, times: 3 },
  sound4: { notes: [659, 523, 587, 392, 0, 0], step: 0.35, times: 2 },
  sound5: { notes: [1047, 1397, 1047, 1397, 0, 0], step: 0.12, times: 5 },
}
const ringsFor = 0.7
const restAfter = 1.5
const startsWithin = 1500

let context: AudioContext | null = null
const recordings = new Map<Chime, AudioBuffer>()

const speaker = () => (context ??= new AudioContext())

/**
 * Plays a sound once, or over and over, and returns what silences it. An unknown name gives the usual sound. The
 * sound system repeats it by itself, so a hidden window keeps its beat.
 */
export function playSound(name: string, repeats: boolean): () => void {
  const audio = speaker()
  const chime = Object.hasOwn(sounds, name) ? sounds[name] : sounds.sound3
  if (!recordings.has(chime)) recordings.set(chime, record(chime, audio.sampleRate))
  const player = new AudioBufferSourceNode(audio, { buffer: recordings.get(chime), loop: repeats })
  player.connect(audio.destination)
  player.start()
  void audio.resume()
  return () => player.stop()
}

function record({ notes, step, times }: Chime, sampleRate: number): AudioBuffer {
  const beats = notes.length * times
  const recording = new AudioBuffer({ sampleRate, length: Math.ceil((beats * step + restAfter) * sampleRate) })
  const samples = recording.getChannelData(0)
  // Each pitch is worked out once: this runs while the first order of the day waits to be painted.
  for (const pitch of new Set(notes.filter(Boolean))) {
    const tone = new Float32Array(ringsFor * sampleRate).map((_, at) => strike(pitch, at / sampleRate))
    for (let beat = 0; beat < beats; beat++) {
      if (notes[beat % notes.length] !== pitch) continue
      const start = Math.round(beat * step * sampleRate)
      for (let at = 0; at < tone.length; at++) samples[start + at] += tone[at]
    }
  }
  return recording
}

/** A triangle wave that swells for 10 ms and dies away. */
function strike(pitch: number, seconds: number): number {
  const wave = 4 * Math.abs(((pitch * seconds) % 1) - 0.5) - 1
  return 0.6 * wave * Math.min(1, seconds / 0.01) * Math.exp((-7 * seconds) / ringsFor)
}

/**
 * A browser keeps a window silent until somebody has touched it. `whileSilent` runs when that is so, and what it
 * returns at the next tap, whether the device has a loudspeaker or not.
 */
export function watchSoundBlock(whileSilent: () => () => void): () => void {
  const audio = speaker()
  const taps = ['pointerup', 'keydown', frameTouched]
  let end: (() => void) | null = null
  const look = () => {
    end?.()
    end = audio.state === 'running' ? null : whileSilent()
  }
  const allow = () => {
    if (audio.state !== 'running') void audio.resume()
    end?.()
    end = null
  }
  const stopWaiting = after(startsWithin, look)
  audio.addEventListener('statechange', look)
  for (const tap of taps) window.addEventListener(tap, allow, true)
  return () => {
    stopWaiting()
    audio.removeEventListener('statechange', look)
    for (const tap of taps) window.removeEventListener(tap, allow, true)
    end?.()
  }
}
