export { log } from '../common/log'
