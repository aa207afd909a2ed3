export const faults = ['bluetoothOff', 'bluetoothRefused', 'outOfRange', 'refused', 'slow', 'brokenFrame', 'restart'] as const

declare global {
  /** The fault that is simulated from now on. Tests or the browser's console set it. */
  // eslint-disable-next-line vars-on-top
  var badgeFault: typeof faults[number] | undefined
}

export const fails = (fault: typeof faults[number]) => globalThis.badgeFault === fault
