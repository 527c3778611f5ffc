import * as v from 'valibot';
import { FilledText, maybe, validItems } from '@/core/schemas';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';

/**
 * The redemptions that may have left, by the wallet that holds the position. Each is written down before it leaves, and
 * stays until the person has been told what became of it, whatever happens to the app meanwhile.
 */

const Amount = v.pipe(v.number(), v.finite());

const SentRedemption = v.object({
  key: FilledText,
  conditionId: v.string(),
  tokenId: v.string(),
  /** The wallet that holds the position. */
  accountAddress: maybe(v.string()),
  kind: v.string(),
  eventTitle: v.string(),
  /** In dollars. */
  amount: Amount,
  idempotencyKey: FilledText,
  startedAt: Amount,
  submittedAt: maybe(Amount),
  transactionHash: maybe(v.string()),
  /** The person knows that it is paid. The venue's list doesn't yet. */
  isTold: maybe(v.boolean()),
});
export type SentRedemption = v.InferOutput<typeof SentRedemption>;

const saved = createFastPendingMoneyStore<SentRedemption[]>({
  name: 'sent redemptions',
  key: (accountAddress) => `nuvra:sent-redemptions:v1:${accountAddress.toLowerCase()}`,
  schema: validItems(SentRedemption),
  // Shares are paid once, however often that is asked for.
  whenDamaged: [],
});

export const readSentRedemptions = (accountAddress: string): readonly SentRedemption[] =>
  saved.read(accountAddress) ?? [];

/** Throws when the device can't keep it. */
export function keepSentRedemption(redemption: SentRedemption): void {
  const { key, accountAddress } = redemption;
  if (!accountAddress) return;
  saved.update(accountAddress, (all = []) => [...all.filter((one) => one.key !== key), redemption]);
}

export function forgetSentRedemption({ key, accountAddress }: SentRedemption): void {
  if (!accountAddress) return;
  saved.update(accountAddress, (all = []) => {
    const others = all.filter((one) => one.key !== key);
    return others.length > 0 ? others : undefined;
  });
}
