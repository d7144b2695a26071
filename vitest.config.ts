import { defineConfig } from 'vitest/config'

/** Unit tests run in plain Node.js; tests in e2e/ drive the running system in a real browser. */
export default defineConfig({
  test: {
    projects: [
      {
        resolve: { alias: { 'react-native': 'react-native-web' } },
        test: {
          name: 'unit',
          include: ['{src,host,backend,year,scripts}/**/*.test.{ts,tsx}'],
          environment: 'node',
          // Some start a database five times, and a busy machine takes ten times as long; that is no fault.
          testTimeout: 180_000,
          hookTimeout: 180_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
      {
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/setup.ts',
          testTimeout: 300_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 30_000 } },
          // Each file has a browser and a restaurant of its own, and most of its time it waits.
          maxWorkers: 3,
        },
      },
    ],
  },
})
