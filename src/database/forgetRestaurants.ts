import { forgetSecrets } from '../platform/keychain'
import { closeRecordFiles, listRecordFiles, openRecordFile } from '../platform/recordFiles'
import { forgetRecords } from './engine/disk'

/** A file for each restaurant and user, so that no restaurant's records show up in another's lists. */
export const restaurantFile = (restaurantId: string, userId: string) => `${filePrefix}${restaurantId}-${userId}`

const filePrefix = 'restaurant-'

/** For a device that was un-paired. Its unsent writes stay, in case it is paired again. */
export async function forgetRestaurants(): Promise<void> {
  closeRecordFiles()
  await forgetSecrets()
  for (const path of await listRecordFiles()) {
    if (!path.startsWith(filePrefix)) continue
    const file = await openRecordFile(path)
    await forgetRecords(file).finally(() => file.close())
  }
}
