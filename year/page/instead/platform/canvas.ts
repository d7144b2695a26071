import type { Pixels } from '../../../../src/platform/canvas'

export * from '../../../../src/platform/canvas'

export const loadPicture = async (): Promise<Pixels> => ({ width: 8, height: 1, data: new Uint8ClampedArray(32) })
