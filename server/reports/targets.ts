/** The targets of a project, in percent. Reports mark values below them. */
export const TARGETS = { execution: 60, demand: 60, coverage: 80 }
