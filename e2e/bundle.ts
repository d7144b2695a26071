import { fileURLToPath } from 'node:url'
import { build, type Rolldown } from 'vite'
import { vi } from 'vitest'

/** Code of the app that a test runs inside the app's own page. */
export async function bundle(entry: string): Promise<string> {
  // The tests' own "test" would build for React's development runtime.
  vi.stubEnv('NODE_ENV', 'production')
  const result = await build({
    configFile: false,
    logLevel: 'error',
    resolve: {
      alias: [
        { find: 'react-native', replacement: 'react-native-web' },
        // The worker behind the real ones would have to be served to the page too.
        {
          find: /^(\.|.*\/platform)\/timers$/,
          replacement: fileURLToPath(new URL('../src/platform/__mocks__/timers.ts', import.meta.url)),
        },
      ],
    },
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    build: { write: false, lib: { entry, formats: ['es'] } },
  })
  vi.unstubAllEnvs()
  return (result as Rolldown.RolldownOutput[])[0].output[0].code
}
