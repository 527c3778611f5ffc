import * as v from 'valibot';
import { FilledText, maybe } from '@/core/schemas';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';

interface Sender {
  chainId: number;
  address: string;
}

/** A transaction that was signed and seems never to have been sent. */
interface OpenNonce {
  nonce: number;
  hash?: string;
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
      v.object({ nonce: v.number(), hash: maybe(FilledText) }),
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

/** Throws when the device can't keep it: then the transaction still counts as possibly sent. */
export const openNonce = (sender: Sender, opened: Required<OpenNonce>): void =>
  stored.update(sender, (open = []) => [...open.filter(({ nonce }) => nonce !== opened.nonce), opened]);

/** For those that a transaction has taken. Never fails: what it can't note now is noted once a block has that one. */
export function closeNonces(sender: Sender, isTaken: (nonce: number) => boolean): void {
  try {
    const known = readOpenNonces(sender);
    if (known.length === 0) return;
    const open = known.filter(({ nonce }) => !isTaken(nonce));
    if (open.length > 0) stored.write(sender, open);
    else stored.remove(sender);
  } catch {}
}
