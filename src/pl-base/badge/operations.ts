export * from './configuration'
export { setBleEntity } from './defineOperation'
export * from './orders'
export * from './reach'
