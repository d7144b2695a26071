import { execFile } from 'node:child_process'
import { open, type FileHandle } from 'node:fs/promises'
import { Duplex } from 'node:stream'
import { promisify } from 'node:util'
import { overLine, type Connection } from './connection'

/** Opens the serial line to which a paired Bluetooth printer is bound; that fails when the printer is away. */
export async function openSerial(path: string): Promise<Connection> {
  const line = await open(path, 'r+')
  try {
    // Without "raw" the system would rewrite control bytes. Reads end after a tenth of a second, because each blocks a
    // thread of this process: one that waited for a silent printer would never give it back.
    const file = process.platform === 'darwin' ? '-f' : '-F'
    await promisify(execFile)('stty', [file, path, 'raw', '-echo', 'min', '0', 'time', '1'])
  } catch (error) {
    await line.close()
    throw error
  }
  return overLine(new SerialLine(line))
}

class SerialLine extends Duplex {
  private reading: Promise<unknown> = Promise.resolve()

  constructor(private readonly line: FileHandle) {
    super()
  }

  override _read() {
    const read = async () => {
      while (!this.destroyed) {
        const { bytesRead, buffer } = await this.line.read(Buffer.alloc(64), 0, 64, null)
        if (bytesRead > 0) return void this.push(buffer.subarray(0, bytesRead))
      }
    }
    this.reading = read().catch((error) => this.destroy(error))
  }

  override _write(bytes: Buffer, _encoding: string, done: (error?: Error | null) => void) {
    this.line.writeFile(bytes).then(() => done(), done)
  }

  override _final(done: () => void) {
    done()
    this.destroy()
  }

  override _destroy(error: Error | null, done: (error?: Error | null) => void) {
    void this.reading.then(() => this.line.close()).then(() => done(error), done)
  }
}
