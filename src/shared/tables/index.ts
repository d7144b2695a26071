export { TableGrid } from './TableGrid'
export { TableTabs } from './TableTabs'
export { useFloors } from './useFloors'
