/*
 * Sends two requests about an order to the server, one to mail its invoice and one to delete it,
 * and boils each reply down to a text or null. They differ on failure: mailing catches and reports
 * it, while deletion has no catch of its own, so a rejected request reaches the caller.
 */
import { AppConstants } from '../common/appConstants'
import { reportOf } from '../common/failure'
import { OrderStatus } from '../common/orderStatus'
import type { Order } from '../database/schema'
import { apiClient, apisRequest } from '../net'
import { reportFailure } from '../platform/reportFailure'
import type { RootState } from '../store'

interface EmailInvoiceRequest {
  email: string
  order_id: string | null
}

/** Answers with what the server has to tell staff, or with nothing when no mail went out. */
export async function sendEmailViaAPI(request: EmailInvoiceRequest): Promise<string | null> {
  try {
    const { data: reply } = await apiClient.post(AppConstants.emailInvoiceApi, request)
    // An empty text still means the mail went out, so callers must compare with null.
    return Number(reply?.statusCode) === 201 ? (reply.data?.message ?? '') : null
  } catch (error) {
    reportFailure('The invoice was not e-mailed', new Error(reportOf(error).message))
    return null
  }
}

/** Answers with the server's confirmation, or with nothing when the order stays. */
export async function requestOrderDeletion(
  { order_no, order_id }: Order,
  { realmReducer: { restaurantDetail }, dashboard }: RootState,
): Promise<string | null> {
  const { data: reply } = await apisRequest<{ data: { status?: number; message?: string } }>(AppConstants.orderUpdate, {
    order_no,
    order_id,
    restaurant_id: restaurantDetail?.id,
    order_status: OrderStatus.Deleted,
    timezone: restaurantDetail?.time_zone,
    deleted_by: dashboard.staffDetails?.user_name,
  })
  // The outer code isn't enough: the inner status must be 1 too.
  return (Number(reply?.statusCode) === 201 && Number(reply.data?.status) === 1 && reply.data?.message) || null
}
