import { type Json, notFound } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { depositWalletBatch, type TypedData } from '../../../world/money/signatures.ts';
import type { Person } from '../../../world/people/people.ts';
import type { VenueCall } from '../../../world/venue/safeTransactions.ts';
import { needSignature } from '../../../world/venue/venueSigning.ts';

/** Batches that wait for their signature, by nonce. */
const batches = defineState(() => new Map<string, { ownerId: string; typedData: TypedData }>());

/** A batch of the deposit wallet to sign, kept until it is. */
export function prepareBatch(sandbox: Sandbox, person: Person, calls: readonly VenueCall[]) {
  const wallet = addressesOf(sandbox, person.id).venue;
  const nonce = String(batches(sandbox).size);
  const deadline = String(Math.floor(sandbox.now() / 1000) + 3600);
  const typedData = depositWalletBatch(wallet, nonce, deadline, calls);
  batches(sandbox).set(nonce, { ownerId: person.id, typedData });
  return {
    typedData,
    nonce,
    deadline,
    proxyAddress: wallet,
    walletType: 'deposit',
    signatureMode: 'signTypedData',
  };
}

export async function signedBatch(sandbox: Sandbox, person: Person, body: Json) {
  const batch = batches(sandbox).get(String(body.nonce));
  if (batch?.ownerId !== person.id) throw notFound('This preparation');
  await needSignature(sandbox, person.id, batch.typedData, body.signature);
  return batch;
}
