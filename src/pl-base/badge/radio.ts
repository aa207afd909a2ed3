export interface FoundBadge {
  /** The badge's number. */
  name: string
  /** This phone's own id for the badge. */
  deviceId: string
}

/** An open link to one badge. */
export interface Link { packetSize: number, write: (packet: Uint8Array) => Promise<void>, close: () => Promise<void> }

/** The user does not allow the app to use Bluetooth. */
export const BLUETOOTH_REFUSED = 'Bluetooth refused'

/** The Bluetooth functions that the app needs. The phone offers them, and so do the simulated badges. */
export interface Radio {
  /** Rejects with `BLUETOOTH_REFUSED`. */
  isOn: () => Promise<boolean>
  /** Calls `found` for each badge until `stopSearch` is called. */
  search: (found: (badge: FoundBadge) => void) => Promise<void>
  stopSearch: () => Promise<void>
  connect: (deviceId: string, onPacket: (packet: Uint8Array) => void, onLost: () => void) => Promise<Link>
}

/** Loads the radio's code at its first use. The build can evaluate this condition, so the simulated badges are left out of all other environments. */
export async function openRadio(): Promise<Radio> {
  if ((import.meta.env.VITE_SONVERA_ENV || 'local') === 'local')
    return (await import('./simulated/radio')).simulatedRadio
  return (await import('./phoneRadio')).phoneRadio
}
