export { apiClient } from './apiClient'
export {
  apisRequest,
  apisRequestGet,
  apisRequestPut,
  inStaffWords,
  tellRefusal,
  type ApiResponse,
  type ReplyBody,
} from './requests'
