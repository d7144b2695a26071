import { log } from '../common/log'
import { keepFilesForGood } from './recordFiles'

/** Lets the app open without its host from now on, and its data stay when the device runs short of space. */
export function keepOnDevice(): void {
  navigator.serviceWorker
    ?.register('/serviceWorker.js')
    .catch((cause) => log('The app is not kept for offline use', cause))
  void keepFilesForGood()
}
