import { storage } from '@/common/storage'
import { isNative } from './native'

/** Values that are stored in encrypted form. Each area adds its own keys here, with the type of their values. */
export interface Secrets {
  talent_password: string
  /** Password of the campus card that the user is logged in with. */
  student_password: string
  /** The campus cards that the user wants the app to remember, one for each school. */
  school_number: { school_id: number | string; code: string; password: string }[]
}

interface Vault {
  get(id: string, convertDates: false): Promise<unknown>
  set(id: string, value: never): Promise<unknown>
  remove(id: string): Promise<unknown>
  keys(): Promise<string[]>
}

const valuesInMemory = new Map<string, unknown>()
/** Browsers have no encrypted storage. There, a secret is kept in memory until the app is closed. */
const memoryVault: Vault = {
  get: async (id) => valuesInMemory.get(id),
  set: async (id, value) => valuesInMemory.set(id, value),
  remove: async (id) => valuesInMemory.delete(id),
  keys: async () => [...valuesInMemory.keys()],
}

async function openVault(): Promise<{ vault: Vault }> {
  // The plugin has a method for any name, even `then`. So return it within an object, or
  // `await` would call that method.
  return { vault: isNative ? (await import('@aparajita/capacitor-secure-storage')).SecureStorage : memoryVault }
}

/**
 * Stores passwords and similar secrets of the current user: `await secrets.get('talent_password')`.
 *
 * The values are in the phone's encrypted storage, each under a random id. `storage` only contains these ids. So when a
 * user logs out, a secret is deleted or kept for the next login just like everything else in `storage`.
 */
export const secrets = {
  async get<K extends keyof Secrets>(key: K): Promise<Secrets[K] | undefined> {
    const id = storage.get(`secret:${key}`)
    if (!id) return undefined
    const { vault } = await openVault()
    // If the app's data was moved to a new phone, this phone can't decrypt the values of the old one.
    const value = await vault.get(id, false).catch(console.info)
    return (value as Secrets[K] | null | undefined) ?? undefined
  },
  async set<K extends keyof Secrets>(key: K, value: Secrets[K]) {
    const id = storage.get(`secret:${key}`) ?? `${Date.now()}${Math.random()}`
    // Store the id before the first `await`. Another user may log in meanwhile, and the secret must not become theirs.
    storage.set(`secret:${key}`, id)
    await (await openVault()).vault.set(id, value as never)
    // If the user has logged out meanwhile, delete the secret again.
    await secrets.sweep()
  },
  async remove(...keys: (keyof Secrets)[]) {
    storage.remove(...keys.map((key) => `secret:${key}` as const))
    await secrets.sweep()
  },
  /** Deletes all secrets whose id is no longer in `storage`. */
  async sweep() {
    const { vault } = await openVault()
    const ids = await vault.keys()
    const storedTexts = Object.values(storage.takeSnapshot())
    for (const id of ids) {
      const isInUse = storedTexts.includes(JSON.stringify(id))
      if (!isInUse) await vault.remove(id)
    }
  },
}
