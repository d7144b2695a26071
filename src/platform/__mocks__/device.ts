/**
 * Fixed values, so a test sees the same tablet each run.
 */
export const device = { platform: 'android', appVersion: '2.0.0', uniqueId: 'tablet-1' }
