/*
 * Stores the floors and tables of a house as a single record, with an additional floor for orders
 * that leave it. Sample orders draw their tables from the same list, so their table ids match the
 * stored plan.
 */
import { table } from '../../src/database/schema'
import type { House } from './house'
import type { Records } from './records'

export function addFloorPlan(records: Records, house: House, at: number): void {
  records.add(table, at, {
    rest_id: house.id,
    rest_name: house.record.name,
    floors: [
      ...house.floors.map(({ name }, index) => ({ floor_id: floorId(house, index), floor_name: name, status: 1 })),
      away,
    ],
    tables: [
      ...tablesOf(house).map(({ seats, ...place }) => ({ ...place, table_capacity: seats, status: 1 })),
      { ...away, table_id: 'takeaway', table_no: 'takeaway' },
      { ...away, table_id: 'dl', table_no: 'delivery' },
    ],
  })
}

/** Orders that leave the house have their tables too, on a floor where nobody sits. */
const away = { floor_id: 'dlf', floor_name: 'Delivery', status: 1 }

export const tablesOf = (house: House) =>
  house.floors.flatMap(({ name, tables }, floor) =>
    tables.map(([table_no, seats], place) => ({
      table_id: `${floorId(house, floor)}t${place + 1}`,
      table_no,
      floor_id: floorId(house, floor),
      floor_name: name,
      seats,
    })),
  )

/**
 * Ids come from positions: V3, third on the second floor of 1201, is 1201f2t3. A table inserted
 * earlier on its floor would shift it.
 */
const floorId = (house: House, index: number) => `${house.id}f${index + 1}`
