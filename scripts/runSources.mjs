import { watch } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { register } from 'tsx/esm/api'

/** Screens take up an edited text by themselves, and needn't lose their server for it. */
const isLeftOut = /\/node_modules\/|\/src\/i18n\/texts\//

/**
 * Loaded ahead of a program of `npm run dev`: runs it from its sources, and closes it in good order when one of them
 * changes. The launcher then starts it again.
 */
register({
  onImport(url) {
    if (url.startsWith('file:') && !isLeftOut.test(url)) watch(fileURLToPath(url), restart)
  },
})

const restart = () => process.emit('SIGTERM') || process.exit()

/** The launcher tells a syntax error once, though it tries every few seconds whether it has been mended. */
process.on('uncaughtException', (error) => {
  if (error.name !== 'TransformError') {
    console.error(error)
    process.exit(1)
  }
  const [, ...places] = error.message.split('\n')
  process.send({ failure: places.join('\n') }, () => process.exit(1))
})
