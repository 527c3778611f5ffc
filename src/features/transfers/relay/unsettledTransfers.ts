import * as v from 'valibot';
import { FilledText, validItems } from '@/core/schemas';
import { createPendingMoneyStore } from '@/core/stores/pendingMoney';
import { getCurrentPendingChainOperationScope } from '@/core/wallet/operations/pendingOperations';
import { chainIdMap } from '@/features/deposit/entry/depositDestinations';
import { confirmSubmittedTransaction } from '@/features/send/pending/confirmTransaction';
import { t } from '@/ui/language';
import { followRelayTransfer, type RelayFollowing } from './followRelayTransfer';
import type { RelayOutcome, SentRelayTransfer } from './relayOutcome';

/** What makes two transfers the same. Prices are no part of it: a renewed quote must not pay twice. */
const Terms = v.object({
  user: FilledText,
  originChainId: v.number(),
  originCurrency: FilledText,
  destinationChainId: v.number(),
  destinationCurrency: FilledText,
  amount: FilledText,
  recipient: FilledText,
});

const Transfer = v.object({
  ...Terms.entries,
  requestId: v.optional(FilledText),
  txHashes: v.array(v.string()),
  startedAt: v.number(),
});

export type RelayTerms = v.InferOutput<typeof Terms>;

/** A transfer that was being sent, or was sent, and of which Relay has not said its last word. */
export type UnsettledTransfer = v.InferOutput<typeof Transfer>;

const stored = createPendingMoneyStore({
  name: 'relay transfers',
  key: (scope: string) => `@nuvra/relay/unsettled-transfers:${encodeURIComponent(scope)}`,
  schema: validItems(Transfer),
  // Nothing would ever repair a damaged list, and nothing could be sent again.
  whenDamaged: [],
});

/** Relay gives back what reaches it this late, so that the same transfer can be sent anew. */
const ABANDONED_MS = 15 * 60_000;

/** The signed-in person's transfers over Relay that have not ended, kept on the device over restarts and sign-outs. */
export function openUnsettledTransfers(scope = getCurrentPendingChainOperationScope()) {
  /** Puts another record, or none, in the place of the one for these terms. */
  const replace = (
    terms: RelayTerms,
    next: (present: UnsettledTransfer | undefined) => UnsettledTransfer | undefined,
  ) =>
    stored.update(scope, (transfers = []) => {
      const present = transfers.find((transfer) => isSameTransfer(transfer, terms));
      const others = transfers.filter((transfer) => transfer !== present);
      const replaced = next(present);
      if (replaced) return [...others, replaced];
      return others.length > 0 ? others : undefined;
    });
  const forget = (terms: RelayTerms) => replace(terms, () => undefined);
  /** The latest that fits. One that was never paid is forgotten instead. */
  async function find(
    fits: (transfer: UnsettledTransfer) => boolean,
  ): Promise<UnsettledTransfer | undefined> {
    const transfer = (await stored.read(scope))?.findLast(fits);
    if (!transfer || !(await isAbandoned(transfer))) return transfer;
    await forget(transfer);
    return find(fits);
  }

  return {
    forget,
    find,
    findSame: (terms: RelayTerms) => find((transfer) => isSameTransfer(transfer, terms)),
    /** Write it before anything is signed, and send nothing when this throws. */
    remember: (terms: RelayTerms, { requestId, txHashes }: SentRelayTransfer) =>
      replace(terms, (present) => ({
        ...v.parse(Terms, terms),
        requestId,
        txHashes: [...txHashes],
        startedAt: present?.startedAt ?? Date.now(),
      })),
    /** Follows a transfer, and forgets it after Relay's last word, or when the chain has undone the payment. */
    async settle(
      terms: RelayTerms,
      sent: SentRelayTransfer,
      following?: RelayFollowing,
    ): Promise<RelayOutcome> {
      const outcome = await followRelayTransfer(sent, following);
      const isUndone =
        outcome.state === 'pending' && (await hasReverted({ ...sent, originChainId: terms.originChainId }));
      if (outcome.state === 'pending' && !isUndone) return outcome;
      // What is not forgotten now is found to have ended when the same is sent again.
      await forget(terms).catch(() => undefined);
      if (!isUndone) return outcome;
      return {
        state: 'not-sent',
        error: t('relay.reverted', 'The network rejected the payment. Your money has not left.'),
      };
    },
  };
}

const isSameTransfer = (a: RelayTerms, b: RelayTerms): boolean =>
  (Object.keys(Terms.entries) as (keyof RelayTerms)[]).every((term) => a[term] === b[term]);

type Payment = SentRelayTransfer & { originChainId?: number };

/** Whether a transfer was never paid, and can't be any more. */
export async function isAbandoned(transfer: Payment & { startedAt: number }): Promise<boolean> {
  if (await hasReverted(transfer)) return true;
  if (Date.now() - transfer.startedAt < ABANDONED_MS) return false;
  if (!transfer.requestId) return true;
  return (await followRelayTransfer(transfer, { timeoutMs: 0 })).status === 'waiting';
}

/** The chain itself has undone the payment. */
async function hasReverted({ originChainId, txHashes }: Payment): Promise<boolean> {
  const chain = Object.keys(chainIdMap).find((key) => chainIdMap[key] === originChainId);
  const payment = txHashes.at(-1);
  if (!chain || !payment) return false;
  return (await confirmSubmittedTransaction(chain, payment, { timeoutMs: 0 })) === 'failed';
}
