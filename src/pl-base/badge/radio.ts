export interface FoundBadge {
  /** The badge's number. */
  name: string
  /** What this phone calls it. */
  deviceId: string
}

/** An open link to one badge. */
export interface Link { packetSize: number, write: (packet: Uint8Array) => Promise<void>, close: () => Promise<void> }

/** The user keeps the app from using Bluetooth. */
export const BLUETOOTH_REFUSED = 'Bluetooth refused'

/** What reaches badges through the air. */
export interface Radio {
  /** Rejects with `BLUETOOTH_REFUSED`. */
  isOn: () => Promise<boolean>
  /** Reports badges until `stopSearch`. */
  search: (found: (badge: FoundBadge) => void) => Promise<void>
  stopSearch: () => Promise<void>
  connect: (deviceId: string, heard: (packet: Uint8Array) => void, lost: () => void) => Promise<Link>
}

/** Fetched on first use. Asked in this form, no other build holds the simulated badges. */
export async function openRadio(): Promise<Radio> {
  if ((import.meta.env.VITE_SONVERA_ENV || 'local') === 'local')
    return (await import('./simulated/radio')).simulatedRadio
  return (await import('./phoneRadio')).phoneRadio
}
