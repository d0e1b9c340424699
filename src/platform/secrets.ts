import { storage } from '@/common/storage'
import { isNative } from './native'

/** What is kept protected. An area adds its own keys here, with the type of their value. */
export interface Secrets {
  talent_password: string
  /** Of the pupil's card that is signed in. */
  student_password: string
  /** The cards that the user wants remembered, one for each school. */
  school_number: { school_id: number | string; code: string; password: string }[]
}

interface Vault {
  get(place: string, convertDates: false): Promise<unknown>
  set(place: string, value: never): Promise<unknown>
  remove(place: string): Promise<unknown>
  keys(): Promise<string[]>
}

/** Browsers have no protected place: there a secret lives as long as the app. */
const inMemory = new Map<string, unknown>()
const memory: Vault = {
  get: async (place) => inMemory.get(place),
  set: async (place, value) => inMemory.set(place, value),
  remove: async (place) => inMemory.delete(place),
  keys: async () => [...inMemory.keys()],
}

async function open(): Promise<{ vault: Vault }> {
  // The plugin alone would pass for a promise: it answers to every name, `then` too.
  return { vault: isNative ? (await import('@aparajita/capacitor-secure-storage')).SecureStorage : memory }
}

/**
 * Passwords and the like, for the user who is here now: `await secrets.get('talent_password')`. Plain storage holds
 * only where each one lies, so a secret comes, goes and waits for its user like all that `storage` keeps.
 */
export const secrets = {
  async get<K extends keyof Secrets>(key: K): Promise<Secrets[K] | undefined> {
    const place = storage.get(`secret:${key}`)
    if (!place) return undefined
    const { vault } = await open()
    // A phone that was restored from a copy can't read what the former one has locked.
    return ((await vault.get(place, false).catch(console.info)) as Secrets[K] | null | undefined) ?? undefined
  },
  async set<K extends keyof Secrets>(key: K, value: Secrets[K]) {
    const place = storage.get(`secret:${key}`) ?? `${Date.now()}${Math.random()}`
    // Before anything is awaited, or it might become the next user's.
    storage.set(`secret:${key}`, place)
    await (await open()).vault.set(place, value as never)
    // He may have signed out meanwhile.
    await secrets.sweep()
  },
  async remove(...keys: (keyof Secrets)[]) {
    storage.remove(...keys.map((key) => `secret:${key}` as const))
    await secrets.sweep()
  },
  /** Deletes what nobody can reach any more. */
  async sweep() {
    const { vault } = await open()
    const all = await vault.keys()
    const texts = Object.values(storage.takeSnapshot())
    for (const place of all) if (!texts.includes(JSON.stringify(place))) await vault.remove(place)
  },
}
