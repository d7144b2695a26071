export { apiClient } from './apiClient'
export { apisRequest, apisRequestGet, apisRequestPut, inStaffWords, type ApiResponse, type ReplyBody } from './requests'
