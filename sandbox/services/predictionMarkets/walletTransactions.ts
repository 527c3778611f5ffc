/*
 * Serves the two steps of a transaction from a person's venue wallet: one route gives the data to
 * sign, the other takes the signature and sends the batch. Both read the calls from the body with
 * readCalls and ask isSafe which kind of wallet they deal with. An older wallet is prepared by
 * prepareCalls and has no deadline; a newer one signs a batch with a nonce and a deadline. The
 * client sends those back with the same calls, since the batch is put together anew from the body.
 */
import { type Hex, isAddress, isHex } from 'viem';
import { backend, bodyOf, type Json, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { deployCollateral } from '../../world/venue/collateral.ts';
import { NEVER, ownWalletOf, prepareCalls, sendBatch } from '../../world/venue/ownWallets.ts';
import { needTurn } from '../../world/venue/relayer.ts';
import type { VenueCall } from '../../world/venue/safeTransactions.ts';
import { safeOf } from '../../world/venue/venueSetup.ts';
import { batchToSign, walletNonce } from '../../world/venue/venueWallet.ts';

const LIFETIME = 600;

/** People whose wallet on the venue is one of the older kind, by id. */
export const olderWallets = defineState(() => new Set<string>());

/**
 * Either sign is enough: the person is listed among the older wallets, or the address is that of
 * their safe. The addresses are compared as plain text, so letter case counts.
 */
const isSafe = (sandbox: Sandbox, person: Person, wallet: string): boolean =>
  olderWallets(sandbox).has(person.id) || wallet === safeOf(sandbox, person.id);

/** Prepares transactions of people's wallets on the venue, and submits what their owners have signed. */
export function walletTransactions(sandbox: Sandbox): void {
  deployCollateral(sandbox);

  backend(sandbox, (routes) => {
    routes.post('/polymarket/wallet-tx/typed-data', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const wallet = ownWalletOf(sandbox, person, body);
      const calls = readCalls(body);
      if (isSafe(sandbox, person, wallet)) {
        return c.json({ walletType: 'safe', ...prepareCalls(sandbox, wallet, calls) });
      }
      const nonce = walletNonce(sandbox, wallet);
      // The clock runs in milliseconds and the deadline in whole seconds: at 1000900 ms it is 1000
      // + 600 = 1600.
      const deadline = Math.floor(sandbox.now() / 1000) + LIFETIME;
      const batch = { wallet, nonce, deadline, calls };
      return c.json({ walletType: 'deposit', typedData: batchToSign(batch), nonce, deadline });
    });

    routes.post('/polymarket/wallet-tx/execute', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const wallet = ownWalletOf(sandbox, person, body);
      const signature = needText(body, 'signature') as Hex;
      const nonce = Number(needText(body, 'nonce'));
      // Older wallets know no deadline.
      const isOlder = isSafe(sandbox, person, wallet);
      const deadline = isOlder ? NEVER : Number(needText(body, 'deadline'));
      const batch = { wallet, nonce, deadline, calls: readCalls(body) };
      // Comes before sendBatch, so a batch refused here is never sent.
      if (!isOlder) needTurn(sandbox, wallet, nonce);
      return c.json({ hash: sendBatch(sandbox, batch, signature) });
    });
  });
}

/**
 * Reads the list in transactions or, without one, the body itself as a single call. Missing data
 * becomes 0x and a missing value 0. Addresses pass without a checksum, but a value must be plain
 * digits: 1000 passes, while -1, 1.5 and 0x10 are refused. One bad call refuses them all.
 */
export function readCalls(body: Json): VenueCall[] {
  const calls = Array.isArray(body.transactions) ? body.transactions : [body];
  return calls.map(({ to, data = '0x', value = '0' }: Json) => {
    if (!isAddress(String(to), { strict: false }) || !isHex(data) || !/^\d+$/.test(String(value))) {
      throw new Refusal(400, 'INVALID_REQUEST', 'Every call needs to, data and value.');
    }
    return { target: to as Hex, value: String(value), data };
  });
}
