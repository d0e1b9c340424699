/*
 * Checks that the conversions give China's time, whatever time zone the process runs in.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { formatChinaTime, getCurrentTimeInChina, parseChinaTimeToSeconds } from './chinaTime'

// With a local server the offset would be 0 and nothing would be shifted.
vi.mock('./settings', () => ({ isLocalServer: false }))
afterEach(() => {
  vi.useRealTimers()
  delete process.env.TZ
})

test.each(['Asia/Tokyo', 'Asia/Shanghai', 'Europe/Paris', 'Pacific/Honolulu'])(
  'uses the time in China if the time zone of the phone is %s',
  (timeZone) => {
    process.env.TZ = timeZone
    // The text names its own offset, so this is 04:00 UTC in all zones.
    const noonInChina = Date.parse('2026-07-05T12:00+08:00') / 1000
    expect(parseChinaTimeToSeconds('2026-07-05 12:00')).toBe(noonInChina)
    expect(formatChinaTime(noonInChina)).toBe('2026-07-05 12:00')
    vi.useFakeTimers({ now: noonInChina * 1000 })
    expect(getCurrentTimeInChina().getHours()).toBe(12)
  },
)
