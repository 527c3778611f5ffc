import * as v from 'valibot';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';

interface Sender {
  chainId: number;
  address: string;
}

/**
 * The numbers of transactions that were signed and seem never to have been sent. A node may have forgotten one that
 * others still know: as the next transaction takes its number, only one of the two can ever count.
 */
const stored = createFastPendingMoneyStore<number[], Sender>({
  name: 'open nonces',
  key: ({ chainId, address }) => `nuvra-open-nonces:${chainId}:${address.toLowerCase()}`,
  schema: v.array(v.number()),
  // Nothing would ever repair it, and nothing could be sent again.
  whenDamaged: [],
});

export const readOpenNonces = (sender: Sender): readonly number[] => stored.read(sender) ?? [];

/** Throws when the device can't keep it: then the transaction still counts as possibly sent. */
export const openNonce = (sender: Sender, nonce: number): void =>
  stored.update(sender, (nonces = []) => [...nonces.filter((one) => one !== nonce), nonce]);

/** For those that a transaction has taken. Never fails: what it can't note now is noted once a block has that one. */
export function closeNonces(sender: Sender, isTaken: (nonce: number) => boolean): void {
  try {
    const nonces = readOpenNonces(sender);
    if (nonces.length === 0) return;
    const open = nonces.filter((nonce) => !isTaken(nonce));
    if (open.length > 0) stored.write(sender, open);
    else stored.remove(sender);
  } catch {}
}
