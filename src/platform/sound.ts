import { frameTouched } from './activity'
import { after } from './timers'

/** The app's sounds as chimes: pitches in hertz (0 is a rest), seconds from one to the next, and how often. */
const sounds: Record<string, { notes: number[]; step: number; times: number }> = {
  sound1: { notes: [988, 784, 0, 0], step: 0.3, times: 2 },
  sound2: { notes: [1319, 1319, 1319, 0, 0, 0], step: 0.13, times: 4 },
  sound3: { notes: [784, 988, 1175, 1568, 0, 0, 0], step: 0.16, times: 3 },
  sound4: { notes: [659, 523, 587, 392, 0, 0], step: 0.35, times: 2 },
  sound5: { notes: [1047, 1397, 1047, 1397, 0, 0], step: 0.12, times: 5 },
}
const ringsFor = 0.7
const startsWithin = 1500

let context: AudioContext | null = null
let silenceCurrent = () => {}

const speaker = () => (context ??= new AudioContext())

/**
 * Plays a sound in place of the one that plays; an unknown name gives the usual one. What it returns silences this
 * play and no later one. All notes are handed to the sound system at once, so a hidden window keeps its beat.
 */
export function playSound(name: string, plays = 1): () => void {
  const audio = speaker()
  const { notes, step, times } = Object.hasOwn(sounds, name) ? sounds[name] : sounds.sound3
  const line = new GainNode(audio, { gain: 0.6 })
  line.connect(audio.destination)
  for (let beat = 0; beat < notes.length * times * plays; beat++) {
    const pitch = notes[beat % notes.length]
    if (pitch) strike(audio, line, pitch, audio.currentTime + 0.05 + beat * step)
  }
  void audio.resume()
  silenceCurrent()
  return (silenceCurrent = () => line.disconnect())
}

export const stopSound = (): void => silenceCurrent()

function strike(audio: AudioContext, line: AudioNode, frequency: number, time: number): void {
  const tone = new OscillatorNode(audio, { type: 'triangle', frequency })
  const loudness = new GainNode(audio, { gain: 0 })
  loudness.gain.setValueAtTime(0, time).linearRampToValueAtTime(1, time + 0.01)
  loudness.gain.exponentialRampToValueAtTime(0.001, time + ringsFor)
  tone.connect(loudness).connect(line)
  tone.start(time)
  tone.stop(time + ringsFor)
}

/**
 * A browser keeps a window silent until somebody has touched it. `whileSilent` runs when that is so, and what it
 * returns once a tap has allowed sound.
 */
export function watchSoundBlock(whileSilent: () => () => void): () => void {
  const audio = speaker()
  const taps = ['pointerup', 'keydown', frameTouched]
  let end: (() => void) | null = null
  const allow = () => void (audio.state !== 'running' && audio.resume())
  const look = () => {
    end?.()
    end = audio.state === 'running' ? null : whileSilent()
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
