export { TableGrid } from './TableGrid'
export { TableTabs } from './TableTabs'
export { hasTables, useFloors } from './useFloors'
