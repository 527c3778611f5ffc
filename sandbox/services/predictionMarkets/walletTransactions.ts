import { type Hex, isAddress, isHex } from 'viem';
import { backend, bodyOf, type Json, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { simulate } from '../../world/chains/evm/chain.ts';
import { keyAccount, sendFrom } from '../../world/chains/evm/keyAccounts.ts';
import { NETWORKS } from '../../world/chains/evm/networks.ts';
import { NodeRefusal } from '../../world/chains/evm/transactions.ts';
import { fund } from '../../world/chains/faucet.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { deployCollateral } from '../../world/venue/collateral.ts';
import { safeOf } from '../../world/venue/venueSetup.ts';
import {
  type Batch,
  batchToSign,
  deployVenueWallet,
  encodeExecution,
  hashOfBatch,
  type VenueCall,
  walletNonce,
} from '../../world/venue/venueWallet.ts';

const LIFETIME = 600;
const relayer = keyAccount('venue relayer');

/** People whose wallet on the venue is one of the older kind, by id. */
export const olderWallets = defineState(() => new Set<string>());

/** The person's wallet with its contract in place; anybody else's does not exist for them. */
export function walletOf(sandbox: Sandbox, person: Person, { proxyAddress }: Json): Hex {
  fund(sandbox, person.id);
  const { venue, evm } = accountsOf(sandbox, person.id);
  const wanted = String(proxyAddress ?? venue).toLowerCase();
  const wallet = [venue, safeOf(sandbox, person.id)].find((own) => own?.toLowerCase() === wanted);
  if (!wallet) throw new Refusal(403, 'WALLET_NOT_OWNED', 'This wallet belongs to somebody else.');
  deployVenueWallet(sandbox, wallet, evm);
  return wallet as Hex;
}

const isSafe = (sandbox: Sandbox, person: Person, wallet: string): boolean =>
  olderWallets(sandbox).has(person.id) || wallet === safeOf(sandbox, person.id);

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

/** Prepares transactions of people's wallets on the venue, and submits what their owners have signed. */
export function walletTransactions(sandbox: Sandbox): void {
  deployCollateral(sandbox);

  backend(sandbox, (routes) => {
    routes.post('/polymarket/wallet-tx/typed-data', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const wallet = walletOf(sandbox, person, body);
      const nonce = walletNonce(sandbox, wallet);
      const isOlder = isSafe(sandbox, person, wallet);
      // Older wallets know no deadline.
      const deadline = isOlder ? NEVER : Math.floor(sandbox.now() / 1000) + LIFETIME;
      const batch = { wallet, nonce, deadline, calls: readCalls(body) };
      if (isOlder) {
        return c.json({ walletType: 'safe', hashToSign: hashOfBatch(batch), safeTransaction: { nonce } });
      }
      return c.json({ walletType: 'deposit', typedData: batchToSign(batch), nonce, deadline });
    });

    routes.post('/polymarket/wallet-tx/execute', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const wallet = walletOf(sandbox, person, body);
      const signature = needText(body, 'signature') as Hex;
      const nonce = Number(needText(body, 'nonce'));
      const deadline = isSafe(sandbox, person, wallet) ? NEVER : Number(needText(body, 'deadline'));
      const batch = { wallet, nonce, deadline, calls: readCalls(body) };
      return c.json({ hash: sendBatch(sandbox, batch, signature) });
    });
  });
}

/** A deadline, in seconds, for wallets that know none. */
export const NEVER = 2 ** 40;

export function readCalls(body: Json): VenueCall[] {
  const calls = Array.isArray(body.transactions) ? body.transactions : [body];
  return calls.map(({ to, data = '0x', value = '0' }: Json) => {
    if (!isAddress(String(to), { strict: false }) || !isHex(data) || !/^\d+$/.test(String(value))) {
      throw new Refusal(400, 'INVALID_REQUEST', 'Every call needs to, data and value.');
    }
    return { target: to as Hex, value: String(value), data };
  });
}
