export * from './configuration'
export { setBleEntity } from './operation'
export * from './orders'
export * from './reach'
