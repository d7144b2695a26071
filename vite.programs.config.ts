import { dirname, relative, resolve } from 'node:path'
import { defineConfig, type Plugin } from 'vite'

/** Pages that a program sends are read from where they lie, beside its source. */
const findBesideSource = (outDir: string): Plugin => ({
  name: 'find-beside-source',
  enforce: 'pre',
  transform: (code, source) => ({
    code: code.replace(/new URL\('([^']+)', import\.meta\.url\)/g, (_, file) => {
      const place = relative(outDir, resolve(dirname(source), file)).replaceAll('\\', '/')
      return `new URL('${place}', import.meta.url)`
    }),
    // The lines stay where they are.
    map: null,
  }),
})

/** Device host, back end and what starts them, as plain JavaScript: that halves the time and work of every start. */
export default defineConfig({
  plugins: [findBesideSource(resolve('dist/programs'))],
  // Whole, this package would take a second to load.
  ssr: { noExternal: ['lucide-react'] },
  build: {
    sourcemap: true,
    ssr: true,
    target: 'node20',
    minify: false,
    copyPublicDir: false,
    rolldownOptions: {
      input: { launcher: 'host/launcher.ts', host: 'host/main.ts', backend: 'backend/main.ts' },
      output: { chunkFileNames: '[name].js' },
    },
  },
})
