export * from './commandOperations'
export * from './configuration'
export { setBleEntity } from './defineOperation'
export * from './reach'
