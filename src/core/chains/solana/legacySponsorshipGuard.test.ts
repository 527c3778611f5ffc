/*
 * Checks when a leftover record of a sponsored transfer holds back a new Solana transfer. Each
 * case of the table puts its record under the key that the guard reads, lets a fake service answer
 * for the intent, and looks at the outcome, the store and the number of questions asked. The clock
 * stands still and the record is removed after each test, so no case sees another's.
 */
import { asyncStorage } from '@/platform/asyncStorage';
import {
  guardLegacySolanaSponsorshipBeforeSend as guard,
  LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE,
} from './legacySponsorshipGuard';

const KEY = 'nuvra:send:pending-solana-sponsorship:v1';
const DAY = 86_400_000;
const NOW = Date.now();

const record = (changes: object = {}) =>
  JSON.stringify({ version: 1, createdAt: NOW, intent: { intentId: 'one' }, ...changes });

beforeEach(() => {
  jest.spyOn(Date, 'now').mockReturnValue(NOW);
});
afterEach(async () => {
  jest.restoreAllMocks();
  await asyncStorage.removeItem(KEY);
});

// The guard still counts an age of exactly 604,800,000 ms as recent, so a record of a week is
// asked about. One millisecond more and it is dropped unasked, even with a version that would
// otherwise stop the transfer.
test.each<[string, string | undefined, string | undefined, 'goes out' | 'is stopped', number]>([
  ['no record', undefined, undefined, 'goes out', 0],
  ['an ended intent', record(), 'EXPIRED', 'goes out', 1],
  ['an open intent', record(), 'SUBMITTED', 'is stopped', 1],
  ['a record of exactly a week', record({ createdAt: NOW - 7 * DAY }), 'PENDING', 'is stopped', 1],
  ['an older record', record({ createdAt: NOW - 7 * DAY - 1, version: 2 }), undefined, 'goes out', 0],
  ['an unreadable intent', record(), undefined, 'is stopped', 1],
  ['another version', record({ version: 2 }), 'CONFIRMED', 'is stopped', 0],
  ['a blank intent id', record({ intent: { intentId: ' ' } }), 'CONFIRMED', 'is stopped', 0],
  ['a date as text', record({ createdAt: '5' }), 'CONFIRMED', 'is stopped', 0],
  ['a damaged record', '{', 'CONFIRMED', 'is stopped', 0],
])('with %s, a transfer %4$s', async (_, stored, status, outcome, asks) => {
  if (stored) await asyncStorage.setItem(KEY, stored);
  const getSolanaSponsorshipIntent = jest.fn(async (intentId: string) => {
    if (!status) throw new Error('No network');
    return { intentId, status };
  });
  const guarded = guard({ getSolanaSponsorshipIntent });
  if (outcome === 'goes out') await guarded;
  else await expect(guarded).rejects.toThrow(LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE);
  // The record goes only when the transfer may go out. A stopped transfer has to find it again at
  // the next try.
  expect(await asyncStorage.getItem(KEY)).toBe(outcome === 'goes out' ? null : (stored ?? null));
  expect(getSolanaSponsorshipIntent).toHaveBeenCalledTimes(asks);
});

test('a doubtful store or a missing service stops the transfer', async () => {
  await asyncStorage.setItem(KEY, record());
  await expect(guard(undefined)).rejects.toThrow(LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE);
  jest.spyOn(asyncStorage, 'getItem').mockRejectedValue(new Error('Locked'));
  await expect(guard(undefined)).rejects.toThrow(LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE);
});
