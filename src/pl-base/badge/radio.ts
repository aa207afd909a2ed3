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

/** The Bluetooth functions that the app needs. The phone offers them, and so do the simulated badges. */
export interface Radio {
  /** Rejects with `BLUETOOTH_REFUSED`. */
  isOn: () => Promise<boolean>
  /** Reports badges until `stopSearch`. */
  search: (found: (badge: FoundBadge) => void) => Promise<void>
  stopSearch: () => Promise<void>
  connect: (deviceId: string, onPacket: (packet: Uint8Array) => void, onLost: () => void) => Promise<Link>
}

/** Fetched at its first use. The build can evaluate this condition, so the simulated badges are left out of all other environments. */
export async function openRadio(): Promise<Radio> {
  if ((import.meta.env.VITE_SONVERA_ENV || 'local') === 'local')
    return (await import('./simulated/radio')).simulatedRadio
  return (await import('./phoneRadio')).phoneRadio
}
