/*
 * Checks the version comparison with parts of two digits, missing parts, equal versions and an
 * older candidate.
 */
import { expect, test } from 'vitest'
import { isNewerVersion } from './versions'

test.each([
  ['1.10.0', '1.9.9', true],
  ['2.4.10', '2.4.9', true],
  ['2', '1.9', true],
  ['2', '2.0.0', false],
  ['2.4.9', '2.4.10', false],
])('%s after %s: %s', (candidate, installed, isNewer) => expect(isNewerVersion(candidate, installed)).toBe(isNewer))
