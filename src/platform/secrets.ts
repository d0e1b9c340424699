import { storage } from '@/common/storage'
import { isNative } from './native'

/** Types of the secrets, keyed by name. Each area adds its own secrets here. */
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
/** Browsers have no encrypted storage, so this vault keeps secrets in memory until the app is closed. */
const memoryVault: Vault = {
  get: async (id) => valuesInMemory.get(id),
  set: async (id, value) => valuesInMemory.set(id, value),
  remove: async (id) => valuesInMemory.delete(id),
  keys: async () => [...valuesInMemory.keys()],
}

async function loadSecretsVault(): Promise<{ vault: Vault }> {
  // The plugin has a method for every possible name, even `then`. So `await` would treat the plugin itself as a
  // promise. Returning it within an object avoids that.
  return { vault: isNative ? (await import('@aparajita/capacitor-secure-storage')).SecureStorage : memoryVault }
}

/**
 * Stores passwords and similar secrets of the current user: `await secrets.get('talent_password')`.
 *
 * Each value is stored in the phone's encrypted storage under a random id, and `storage` only contains the id. When a
 * user logs out, `storage` deletes some of its values and keeps others for the next login. Each secret is deleted or
 * kept together with its id.
 */
export const secrets = {
  async get<K extends keyof Secrets>(key: K): Promise<Secrets[K] | undefined> {
    const id = storage.get(`secret:${key}`)
    if (!id) return undefined
    const { vault } = await loadSecretsVault()
    // This fails if the app's data was copied from the user's old phone, because the new phone can't decrypt it.
    const value = await vault.get(id, false).catch(console.info)
    return (value as Secrets[K] | null | undefined) ?? undefined
  },
  async set<K extends keyof Secrets>(key: K, value: Secrets[K]) {
    const id = storage.get(`secret:${key}`) ?? `${Date.now()}${Math.random()}`
    // Store the id before the first `await`. If another user logs in meanwhile, that user must not get the secret.
    storage.set(`secret:${key}`, id)
    const { vault } = await loadSecretsVault()
    await vault.set(id, value as never)
    // If the user has logged out meanwhile, this deletes the secret again.
    await secrets.sweep()
  },
  async remove(...keys: (keyof Secrets)[]) {
    storage.remove(...keys.map((key) => `secret:${key}` as const))
    await secrets.sweep()
  },
  /** Deletes all secrets whose id is no longer in `storage`. */
  async sweep() {
    const { vault } = await loadSecretsVault()
    const ids = await vault.keys()
    const serializedValues = Object.values(storage.takeSnapshot())
    for (const id of ids) {
      const isInUse = serializedValues.includes(JSON.stringify(id))
      if (!isInUse) await vault.remove(id)
    }
  },
}
