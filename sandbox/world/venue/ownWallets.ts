import type { Hex } from 'viem';
import { type Json, needText, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../chains/accounts.ts';
import { simulate } from '../chains/evm/chain.ts';
import { keyAccount, sendFrom } from '../chains/evm/keyAccounts.ts';
import { NETWORKS } from '../chains/evm/networks.ts';
import { NodeRefusal } from '../chains/evm/transactions.ts';
import { fund } from '../chains/faucet.ts';
import { hasHabit } from '../money/habits.ts';
import type { Person } from '../people/people.ts';
import { needIdle } from './relayer.ts';
import { hashOfSafe, type VenueCall } from './safeTransactions.ts';
import { safeOf } from './venueSetup.ts';
import { type Batch, deployVenueWallet, encodeExecution, walletNonce } from './venueWallet.ts';

/** A deadline, in seconds, for wallets that know none. */
export const NEVER = 2 ** 40;

const relayer = keyAccount('venue relayer');

/** The person's wallet with its contract in place; anybody else's does not exist for them. */
export function ownWalletOf(sandbox: Sandbox, person: Person, { proxyAddress }: Json): Hex {
  fund(sandbox, person.id);
  const { venue, evm } = accountsOf(sandbox, person.id);
  const wanted = String(proxyAddress ?? venue).toLowerCase();
  const wallet = [venue, safeOf(sandbox, person.id)].find((own) => own?.toLowerCase() === wanted);
  if (!wallet) throw new Refusal(403, 'WALLET_NOT_OWNED', 'This wallet belongs to somebody else.');
  deployVenueWallet(sandbox, wallet, evm);
  return wallet as Hex;
}

/** Sends a batch that the wallet's owner has signed, and gives its hash. What would be undone is refused. */
export function sendBatch(sandbox: Sandbox, batch: Batch, signature: Hex): Hex {
  const call = { to: batch.wallet, value: 0n, data: encodeExecution(batch, signature) };
  try {
    const { gas } = simulate(sandbox, NETWORKS.polygon, { ...call, from: relayer.address });
    return sendFrom(sandbox, NETWORKS.polygon, relayer, { ...call, gas });
  } catch (error) {
    if (error instanceof NodeRefusal) throw new Refusal(422, 'TRANSACTION_REVERTED', error.message);
    throw error;
  }
}

/** Calls of an older wallet, ready for its owner to sign. Whoever has asked for them knows them. */
export function prepareCalls(sandbox: Sandbox, wallet: Hex, calls: readonly VenueCall[]) {
  const nonce = walletNonce(sandbox, wallet);
  return { hashToSign: hashOfSafe(wallet, calls, nonce), safeTransaction: { nonce } };
}

/** Sends what was signed with `prepareCalls`; nothing else, and not twice. */
export function executeSigned(sandbox: Sandbox, wallet: Hex, calls: readonly VenueCall[], body: Json) {
  const signature = needText(body, 'signature') as Hex;
  if (!/^0x[0-9a-f]{130}$/i.test(signature)) {
    throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is not valid.');
  }
  if (hasHabit(sandbox, 'safe-takes-one-at-a-time', wallet)) needIdle(sandbox, wallet);
  const nonce = walletNonce(sandbox, wallet);
  if (needText(body, 'nonce') !== String(nonce)) {
    throw new Refusal(409, 'NONCE_USED', 'This transaction is out of date. Please try again.');
  }
  return { hash: sendBatch(sandbox, { wallet, nonce, deadline: NEVER, calls }, signature) };
}
