/** The device's clock may be wrong: sync learns by how much, and everything that is stored or compared uses `now`. */
let serverOffset = 0

export const now = (): number => Date.now() + serverOffset

export const nowInSeconds = (): number => Math.floor(now() / 1000)

export const nowInIso = (): string => new Date(now()).toISOString()

export function setServerOffset(milliseconds: number): void {
  serverOffset = milliseconds
}
