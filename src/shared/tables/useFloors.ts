import { useReducer, useState } from 'react'
import { AppConstants } from '../../common/appConstants'
import type { Floor, FloorPlan } from '../../database/schema'
import { useAppSelector } from '../../store'

/** Staff find the floor that they chose last, until the floor plan changes. */
const lastFloors = new WeakMap<FloorPlan, Floor>()

/** The floors where guests sit, the chosen one, and its tables. */
export function useFloors({ remembers = true } = {}) {
  const [chosenFloors] = useState(() => (remembers ? lastFloors : new WeakMap<FloorPlan, Floor>()))
  const plan = useAppSelector(({ realmReducer }) => realmReducer.restTableObject)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const floors = diningFloors(plan)
  const selectedTableTab: Floor | undefined = (plan && chosenFloors.get(plan)) ?? floors[0]
  return {
    floors,
    tables: plan?.tables.filter(({ floor_id }) => floor_id === selectedTableTab?.floor_id) ?? [],
    selectedTableTab,
    setSelectedTableTab(floor: Floor) {
      if (plan) chosenFloors.set(plan, floor)
      redraw()
    },
  }
}

/** Without a table to choose, whoever takes an order is not asked for one. */
export const hasTables = (plan: FloorPlan | null): boolean =>
  diningFloors(plan).some((floor) => plan?.tables.some(({ floor_id }) => floor_id === floor.floor_id))

const diningFloors = (plan: FloorPlan | null) =>
  plan?.floors.filter(({ floor_id }) => floor_id !== AppConstants.dlf) ?? []
