export { apiClient } from './apiClient'
export { apisRequest, apisRequestGet, apisRequestPut, type ApiResponse, type ReplyBody } from './requests'
