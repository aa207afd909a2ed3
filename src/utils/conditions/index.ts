/** The rules of the customer book's filters, the same in the app and in the back end. */
export * from './describe'
export * from './match'
export * from './merge'
export * from './types'
