import * as v from 'valibot';
import { FilledText, maybe } from '@/core/schemas';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import { TokenPayment } from './tokenPayments';

interface Sender {
  chainId: number;
  address: string;
}

/** A transaction that was signed and seems never to have been sent, or that a node has refused and may have kept. */
export interface OpenNonce {
  nonce: number;
  hash?: string;
  /** Another transaction has been sent with its number. Until a block has one of the two, this one may still win. */
  isReplaced?: boolean;
  /** What it would have paid, where its hash is not known. */
  payment?: TokenPayment;
}

/**
 * The numbers of such transactions. A node may have forgotten one that others still know: as the next transaction takes
 * its number, only one of the two can ever count.
 */
const stored = createFastPendingMoneyStore<OpenNonce[], Sender>({
  name: 'open nonces',
  key: ({ chainId, address }) => `nuvra-open-nonces:${chainId}:${address.toLowerCase()}`,
  schema: v.array(
    v.union([
      v.object({
        nonce: v.number(),
        hash: maybe(FilledText),
        isReplaced: maybe(v.boolean()),
        payment: maybe(TokenPayment),
      }),
      // As they were stored before their hashes were.
      v.pipe(
        v.number(),
        v.transform((nonce): OpenNonce => ({ nonce })),
      ),
    ]),
  ),
  // Nothing would ever repair it, and nothing could be sent again.
  whenDamaged: [],
});

export const readOpenNonces = (sender: Sender): readonly OpenNonce[] => stored.read(sender) ?? [];

const isSame = (one: OpenNonce, other: OpenNonce): boolean =>
  one.hash === other.hash &&
  (['token', 'to', 'spender', 'amount'] as const).every(
    (term) => one.payment?.[term] === other.payment?.[term],
  );

/** Throws when the device can't keep it: then the transaction still counts as possibly sent. */
export const openNonce = (sender: Sender, opened: OpenNonce): void =>
  stored.update(sender, (open = []) => [...open.filter((one) => !isSame(one, opened)), opened]);

/** Never fails: what can't be noted now is noted once a block has that number. */
function change(sender: Sender, alter: (open: readonly OpenNonce[]) => OpenNonce[]): void {
  try {
    const known = readOpenNonces(sender);
    if (known.length === 0) return;
    const open = alter(known);
    if (open.length > 0) stored.write(sender, open);
    else stored.remove(sender);
  } catch {}
}

/** For a transaction that has been sent: it counts in place of those that had its number. */
export const replaceNonce = (sender: Sender, sent: Required<Pick<OpenNonce, 'nonce' | 'hash'>>): void =>
  change(sender, (open) =>
    open
      .filter(({ hash }) => hash !== sent.hash)
      .map((one) => (one.nonce === sent.nonce ? { ...one, isReplaced: true } : one)),
  );

/** For all numbers below the one that the chain expects next. */
export const closeNonces = (sender: Sender, next: number): void =>
  change(sender, (open) => open.filter(({ nonce }) => nonce >= next));
