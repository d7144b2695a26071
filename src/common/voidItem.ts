import { nowInSeconds } from './clock'

export const ItemOperationType = { Void: 0, Unvoid: 1 } as const
export type ItemOperationType = (typeof ItemOperationType)[keyof typeof ItemOperationType]

const timeFields = ['canceled_at', 'completed_at', 'confirmed_at', 'created_at', 'declined_at', 'prepared_at'] as const
// oxfmt-ignore
const copiedFields = [
  ...timeFields,
  'addon_ids', 'addons', 'addons_name', 'base_qty', 'category_id', 'combo_items', 'discount_per', 'gvariation_name',
  'is_combo_item', 'item_code', 'item_id', 'item_name', 'item_price', 'item_status', 'itr', 'kitchen_counter_id',
  'kitchen_picked_at', 'kitchen_picked_by', 'kitchen_time_to_complete', 'new_addons_name', 'new_variation_ids',
  'new_variation_name', 'open_item', 'order_by', 'order_item_id', 'original_price', 'reward_id', 'special_note',
  'subcategory_id', 'unit', 'variant_info', 'variant_printer', 'variation_ids', 'variation_name',
] as const
type CopiedField = (typeof copiedFields)[number]

const voided = 5

/** The record that an order keeps of a voided dish, or that puts one back. The dish itself stays as it is. */
export function createNewItemObject<Item extends Partial<Record<CopiedField, unknown>>>(
  item: Item,
  operation: ItemOperationType,
  user_id: string | number,
  user_name: string,
  item_quantity: number,
  reason: string,
) {
  const copy = (field: CopiedField) => {
    const value = item[field]
    // A dish's times may have fractions; those of a void entry may not.
    return typeof value === 'number' && timeFields.some((time) => time === field) ? Math.floor(value) : value
  }
  return {
    void_at: nowInSeconds(),
    item_quantity,
    ...(Object.fromEntries(copiedFields.map((field) => [field, copy(field)])) as Pick<Item, CopiedField & keyof Item>),
    ...(operation === ItemOperationType.Void && {
      voided_by: { user_id: String(user_id), user_name },
      decline_reason: { decline_item_code: voided, decline_reason: reason },
    }),
  }
}
