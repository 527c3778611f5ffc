/*
 * Hands out batches of the deposit wallet to be signed, and takes them back with a signature.
 * `prepareBatch` keeps the typed data under wallet and nonce, and `takeBatch` finds it there
 * again, so a signature is checked against the batch that was handed out, not against calls sent
 * along with it. Preparing must therefore come first.
 */
import { type Json, notFound } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { depositWalletBatch, type TypedData } from '../../../world/money/signatures.ts';
import type { Person } from '../../../world/people/people.ts';
import { needTurn } from '../../../world/venue/relayer.ts';
import type { VenueCall } from '../../../world/venue/safeTransactions.ts';
import { needSignature } from '../../../world/venue/venueSigning.ts';
import { useUpNonce, walletNonce } from '../../../world/venue/venueWallet.ts';

/** The latest batches that were handed out to be signed, by wallet and nonce. */
const batches = defineState(() => new Map<string, { ownerId: string; typedData: TypedData }>());

/** A batch of the deposit wallet to sign. */
export function prepareBatch(sandbox: Sandbox, person: Person, calls: readonly VenueCall[]) {
  const wallet = addressesOf(sandbox, person.id).venue;
  const nonce = String(walletNonce(sandbox, wallet));
  // The sandbox's clock counts milliseconds, the deadline whole seconds: at 1700000000500 it is
  // '1700003600', one hour ahead.
  const deadline = String(Math.floor(sandbox.now() / 1000) + 3600);
  const typedData = depositWalletBatch(wallet, nonce, deadline, calls);
  // Preparing again at the same nonce replaces the earlier batch, so only the latest one can be
  // taken.
  batches(sandbox).set(`${wallet}/${nonce}`, { ownerId: person.id, typedData });
  return {
    typedData,
    nonce,
    deadline,
    proxyAddress: wallet,
    walletType: 'deposit',
    signatureMode: 'signTypedData',
  };
}

/** Takes a batch with its signature, as the venue's relayer does. */
export async function takeBatch(sandbox: Sandbox, person: Person, body: Json): Promise<void> {
  const wallet = addressesOf(sandbox, person.id).venue;
  const batch = batches(sandbox).get(`${wallet}/${body.nonce}`);
  // A batch that was never prepared and one of somebody else get the same answer.
  if (batch?.ownerId !== person.id) throw notFound('This preparation');
  await needSignature(sandbox, person.id, batch.typedData, body.signature);
  needTurn(sandbox, wallet, Number(body.nonce));
  // This comes last, so that a batch refused by a check above leaves the nonce unused.
  useUpNonce(sandbox, wallet);
}
