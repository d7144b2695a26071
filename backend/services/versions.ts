import { version } from '../../package.json'
import { Config } from '../../src/common/config'
import { conditions } from '../conditions'
import { done, refused, type Route } from '../router'

const nextVersion = version.replace(/\d+$/, (last) => String(Number(last) + 1))

/** The newest release of the app and of the back-office page: here, the one that this server came with. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: 'api/repo-version/:build',
    async handle({ params }) {
      const builds = ['partner', Config.iosVersionRecord, Config.androidVersionRecord]
      if (!builds.includes(params.build)) return refused('There is no such build', 404)
      return done({ data: { version_no: conditions.release === 'this' ? version : nextVersion } })
    },
  },
]
