/** What a project expects, in percent; reports mark what falls below. */
export const TARGETS = { execution: 60, demand: 60, coverage: 80 }
