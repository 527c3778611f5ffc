/*
 * Moves cash between two accounts of one person in two steps: prepareTransfer stores what is to be
 * signed, and submitTransfer checks the signature and carries it out. Both work on the same stored
 * Transfer, kept per sandbox with the current mishap and the submissions already made. Whether
 * money moves is settled in advance, which submitTransfer calls first and steerTransfers calls
 * again for transfers that were held. readTransfer tells how a submitted one stands.
 */
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { createRepeats, type Json, needAmount, needText, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../chains/accounts.ts';
import { transfer } from '../chains/ledger.ts';
import { steering } from '../money/steering.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { batchFor, modeOf, needLinkedAccount, needSignedBy, type ToSign } from './linkedAccounts.ts';
import { needTurn } from './relayer.ts';
import { venueAccountOf, venueCashOf, walletOf } from './venueAccount.ts';
import { useUpNonce } from './venueWallet.ts';

/** Cash between a person's prediction accounts. They are named by their ids, the managed one by "mpc". */

export const MANAGED_ACCOUNT = 'mpc';

/** The first three are statuses. An `unreconciled` transfer is made, but its submit is answered with a refusal. */
export const TRANSFER_MISHAPS = ['pending', 'support_required', 'failed', 'unreconciled'] as const;
type Mishap = (typeof TRANSFER_MISHAPS)[number];

interface Transfer {
  id: string;
  personId: string;
  sourceId: string;
  from: string;
  to: string;
  amount: bigint;
  /**
   * Kept from the preparation, so that the signature is checked against exactly what was handed
   * out.
   */
  toSign: ToSign;
  expiresAt: number;
  /**
   * Starts as prepared. Pending and support_required can still change; confirmed and failed are
   * final, as steerTransfers passes them over.
   */
  status: 'prepared' | 'pending' | 'support_required' | 'failed' | 'confirmed';
}

const state = defineState(() => ({
  transfers: new Map<string, Transfer>(),
  submissions: createRepeats<Transfer>(),
  mishap: null as Mishap | null,
}));

/** What becomes of transfers from now on. With null they go through again, and so do those that were held. */
export function steerTransfers(sandbox: Sandbox, mishap: Mishap | null): void {
  state(sandbox).mishap = mishap;
  // Another mishap moves held transfers to its own status, so going from pending to failed ends
  // them for good.
  for (const held of state(sandbox).transfers.values()) {
    if (held.status === 'pending' || held.status === 'support_required') advance(sandbox, held);
  }
}

function advance(sandbox: Sandbox, moving: Transfer): void {
  const { mishap } = state(sandbox);
  // An unreconciled transfer goes on to be paid here; only submitTransfer's answer differs.
  if (mishap && mishap !== 'unreconciled') {
    moving.status = mishap;
    return;
  }
  const { from, to, amount } = moving;
  // A held transfer has moved no money yet. If the ledger can't pay when it is released, it ends
  // as failed.
  const isPaid = transfer(sandbox, { chain: 'polygon', asset: PREDICTION_CASH, from, to, amount });
  moving.status = isPaid ? 'confirmed' : 'failed';
}

/**
 * Gives the managed account the holder, signer and wallet type that callers also read from a
 * linked one, so they needn't tell them apart.
 */
function accountOf(sandbox: Sandbox, personId: string, accountId: string) {
  if (accountId !== MANAGED_ACCOUNT) return needLinkedAccount(sandbox, personId, accountId);
  if (!venueAccountOf(sandbox, personId).isDeployed) {
    throw new Refusal(409, 'SETUP_REQUIRED', 'Your Nuvra account is not set up yet.');
  }
  return {
    holder: personId,
    signer: accountsOf(sandbox, personId).evm,
    walletType: 'deposit_wallet',
  } as const;
}

function needCash(sandbox: Sandbox, holder: string, amount: bigint): void {
  if (venueCashOf(sandbox, holder).free >= amount) return;
  throw new Refusal(422, 'INSUFFICIENT_BALANCE', 'This account does not have that much cash available.');
}

export function prepareTransfer(sandbox: Sandbox, personId: string, sourceId: string, body: Json): Json {
  const destinationId = needText(body, 'destinationAccountId');
  const amount = needAmount(body, 'amountRaw');
  if (destinationId === sourceId) throw new Refusal(400, 'INVALID_REQUEST', 'The accounts must differ.');
  const source = accountOf(sandbox, personId, sourceId);
  const from = walletOf(sandbox, source.holder);
  const to = walletOf(sandbox, accountOf(sandbox, personId, destinationId).holder);
  // This reserves nothing: two preparations may count on the same cash, which is why
  // submitTransfer checks again.
  needCash(sandbox, source.holder, amount);

  const { transfers } = state(sandbox);
  const expiresAt = sandbox.now() + steering(sandbox).preparationMs;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to as Hex, amount] });
  const toSign = batchFor(sandbox, source, {
    wallet: from,
    deadline: Math.ceil(expiresAt / 1000),
    calls: [{ target: PREDICTION_CASH as Hex, value: '0', data }],
  });
  // The count serves as a sequence number, which holds only while transfers are never removed from
  // the map.
  const id = stableId('account transfer', transfers.size);
  transfers.set(id, { id, personId, sourceId, from, to, amount, toSign, expiresAt, status: 'prepared' });
  return {
    preparationId: id,
    expiresAt: new Date(expiresAt).toISOString(),
    signingPayload: { signatureMode: modeOf(toSign), ...toSign },
  };
}

function needTransfer(sandbox: Sandbox, personId: string, sourceId: string, id: unknown): Transfer {
  const found = state(sandbox).transfers.get(String(id));
  // Somebody else's transfer, or one from another source account, gets the same answer as an
  // unknown id.
  if (found?.personId !== personId || found.sourceId !== sourceId) throw notFound('This transfer');
  return found;
}

const needsReconciling = () =>
  new Refusal(
    409,
    'TRANSFER_RECONCILIATION_REQUIRED',
    'This transfer is being checked. Do not submit it again.',
  );

const record = ({ id, status, amount }: Transfer): Json => ({
  transferId: id,
  status,
  amountRaw: String(amount),
});

export function submitTransfer(
  sandbox: Sandbox,
  personId: string,
  sourceId: string,
  body: Json,
  key: string,
) {
  const source = accountOf(sandbox, personId, sourceId);
  const prepared = needTransfer(sandbox, personId, sourceId, body.preparationId);
  needSignedBy(source.signer, prepared.toSign, body.signature);
  const { submissions, mishap } = state(sandbox);
  const { made } = submissions.once(personId, key, prepared.id, () => {
    // It has come before, under another key.
    if (prepared.status !== 'prepared') throw needsReconciling();
    if (prepared.expiresAt <= sandbox.now()) {
      throw new Refusal(409, 'TRANSFER_PREPARATION_EXPIRED', 'This transfer review has expired.');
    }
    // Comes before the nonce is used up, so a refusal for lack of cash doesn't spend it.
    needCash(sandbox, source.holder, prepared.amount);
    if ('typedData' in prepared.toSign) {
      needTurn(sandbox, prepared.from, Number(prepared.toSign.typedData.message.nonce));
      useUpNonce(sandbox, prepared.from);
    }
    advance(sandbox, prepared);
    return prepared;
  });
  // Thrown after the transfer has been made and stored, so the money may have moved despite the
  // 409; readTransfer then shows the real status.
  if (mishap === 'unreconciled') throw needsReconciling();
  return record(made);
}

export function readTransfer(sandbox: Sandbox, personId: string, sourceId: string, id: string): Json {
  const found = needTransfer(sandbox, personId, sourceId, id);
  // Until it is submitted, a preparation doesn't count as a transfer.
  if (found.status === 'prepared') throw notFound('This transfer');
  return record(found);
}
