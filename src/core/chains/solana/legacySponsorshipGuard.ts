import * as v from 'valibot';
import { isRecord } from '@/core/records';
import type { GaslessService } from '@/core/sdk/chainPlatform/GaslessService';
import { createPendingMoneyStore } from '@/core/stores/pendingMoney';

/** Earlier versions of the app left a record here of a sponsored transfer that may still be on its way. */
const stored = createPendingMoneyStore({
  name: 'legacy Solana sponsorship',
  key: () => 'nuvra:send:pending-solana-sponsorship:v1',
  schema: v.looseObject({ createdAt: v.pipe(v.number(), v.finite()) }),
});
/** They kept one record for the whole device. */
const ANY_ACCOUNT = '';
const MAX_AGE = 604_800_000;
const ENDED = new Set(['CONFIRMED', 'FAILED', 'EXPIRED']);

export const LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE =
  'A previous sponsored Solana transfer may still be processing. To avoid sending twice, check Activity or try again later.';

/** Lets a new Solana transfer go out only when no earlier one can still land. Every doubt stops it. */
export async function guardLegacySolanaSponsorshipBeforeSend(
  service: Pick<GaslessService, 'getSolanaSponsorshipIntent'> | null | undefined,
): Promise<void> {
  if (!(await isSettled(service).catch(() => false))) {
    throw new Error(LEGACY_SOLANA_SPONSORSHIP_BLOCK_MESSAGE);
  }
}

async function isSettled(
  service: Pick<GaslessService, 'getSolanaSponsorshipIntent'> | null | undefined,
): Promise<boolean> {
  const record = await stored.read(ANY_ACCOUNT);
  if (!record) return true;
  // biome-ignore lint/plugin/phoneClock: the phone wrote this time
  if (Date.now() - record.createdAt <= MAX_AGE) {
    const intentId = isRecord(record.intent) ? record.intent.intentId : undefined;
    if (record.version !== 1 || typeof intentId !== 'string' || intentId.trim() === '' || !service) {
      return false;
    }
    const { status } = await service.getSolanaSponsorshipIntent(intentId);
    if (!ENDED.has(status)) return false;
  }
  await stored.remove(ANY_ACCOUNT);
  return true;
}
