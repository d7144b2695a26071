import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

const serviceWorker = 'serviceWorker.js'

/** Tells the service worker which files make up the app, so that it can keep them on the device. */
const listFiles: Plugin = {
  name: 'list-files',
  enforce: 'post',
  generateBundle(_, bundle) {
    const files = Object.keys(bundle).filter((name) => name !== serviceWorker && !/\.(html|map)$/.test(name))
    const hash = createHash('sha256')
    for (const file of Object.values(bundle)) hash.update(file.type === 'chunk' ? file.code : file.source)
    const build = { version: hash.digest('hex').slice(0, 12), files: files.map((name) => `/${name}`) }
    const worker = bundle[serviceWorker]
    if (worker.type === 'chunk') worker.code = worker.code.replace(/(["'`])__BUILD__\1/, JSON.stringify(build))
  },
}

/** The host sends scripts and styles packed: a phone's first visit then takes a third of the bytes. */
const packFiles: Plugin = {
  name: 'pack-files',
  writeBundle({ dir }, bundle) {
    const names = Object.keys(bundle).filter((name) => /\.(js|css)$/.test(name))
    for (const file of names.map((name) => join(dir!, name))) writeFileSync(`${file}.gz`, gzipSync(readFileSync(file)))
  },
}

export default defineConfig({
  plugins: [react(), listFiles, packFiles],
  resolve: {
    alias: { 'react-native': fileURLToPath(new URL('src/platform/reactNative.tsx', import.meta.url)) },
    extensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.mjs', '.js', '.json'],
  },
  server: {
    // A restaurant's data and keys may lie beside the sources: nobody gets or watches those.
    fs: { allow: ['index.html', 'src', 'public', 'node_modules'] },
    watch: { ignored: ['**/data/**', '**/data-dev/**', '**/dist/**'] },
  },
  // Names that React Native's code expects to find.
  define: { __DEV__: 'false', global: 'globalThis' },
  build: {
    sourcemap: true,
    outDir: 'dist',
    // `index.html` and the manual name them too.
    target: ['chrome105', 'safari16', 'firefox126'],
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: { app: 'index.html', serviceWorker: 'src/platform/serviceWorker.ts' },
      // The browser looks for the worker under the same name after every build.
      output: { entryFileNames: ({ name }) => (name === 'serviceWorker' ? serviceWorker : 'assets/[name]-[hash].js') },
    },
  },
})
