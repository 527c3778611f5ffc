/*
 * Lets tests trade on the sandbox's exchange through the Hyperliquid client library.
 * exchangeTrader signs a person in, takes their EVM key as the owner's wallet and registers a
 * fresh agent wallet on the account, then returns clients for both, built by clientOf. Orders for
 * these clients can be made with limitOrder.
 */
import { ExchangeClient, HttpTransport, InfoClient } from '@nktkas/hyperliquid';
import { bytesToHex } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import type { ConnectedSandbox } from '../../jest/sandbox.ts';
import { accountOfPerson } from '../world/hyperliquid/accounts.ts';
import { arrangeAccount, viewAccount } from '../world/hyperliquid/arrange.ts';
import { makeKeys } from '../world/people/keys.ts';

export const ORIGIN = 'http://localhost:8787';

export const newWallet = () => privateKeyToAccount(generatePrivateKey());

/** The exchange's own client, signing with this wallet. */
export function clientOf(
  wallet: ReturnType<typeof newWallet>,
  options: { isTestnet?: boolean; nonce?: number } = {},
) {
  const { isTestnet = false, nonce } = options;
  // A given nonce, 0 included, is used for every request of this client; otherwise the library
  // picks its own.
  return new ExchangeClient({
    wallet,
    transport: new HttpTransport({ apiUrl: `${ORIGIN}/hyperliquid`, isTestnet }),
    signatureChainId: '0x66eee',
    ...(nonce !== undefined && { nonceManager: () => nonce }),
  });
}

/** A limit order as the exchange takes it. */
export function limitOrder(
  asset: number,
  side: 'buy' | 'sell',
  size: string,
  price: string,
  tif: 'Gtc' | 'Ioc' | 'Alo' = 'Gtc',
) {
  // Price and size stay the strings they came as, so nothing is rounded here.
  return { a: asset, b: side === 'buy', p: price, s: size, r: false, t: { limit: { tif } } };
}

/** A signed-in person with an approved agent, who talks to the exchange without the app. */
export function exchangeTrader(sandbox: ConnectedSandbox) {
  const { person, token } = sandbox.signIn();
  const key = makeKeys(sandbox, person.id).find(({ chain }) => chain === 'ethereum');
  if (!key) throw new Error('The person has no EVM key');
  const wallet = privateKeyToAccount(bytesToHex(key.privateKey));
  const agentWallet = newWallet();
  const user = accountOfPerson(sandbox, person.id).address;
  // The agent signs with an address of its own, so the account has to know it before the agent's
  // client trades.
  arrangeAccount(sandbox, user, { agent: { address: agentWallet.address } });
  return {
    user,
    wallet,
    agentWallet,
    owner: clientOf(wallet),
    agent: clientOf(agentWallet),
    info: new InfoClient({ transport: new HttpTransport({ apiUrl: `${ORIGIN}/hyperliquid` }) }),
    // A function, so that each call reads the account as it is by then.
    view: () => viewAccount(sandbox, user),
    /** Reads from the backend as this person, or posts to it. */
    async backend<Answer>(path: string, body?: unknown): Promise<Answer> {
      // Without a body this is a GET, with one a POST. The status is not looked at: a refusal's
      // JSON is returned like any other answer.
      const response = await fetch(`${ORIGIN}/api${path}`, {
        headers: { authorization: `Bearer ${token}` },
        ...(body !== undefined && { method: 'POST', body: JSON.stringify(body) }),
      });
      return (await response.json()) as Answer;
    },
  };
}

export type ExchangeTrader = ReturnType<typeof exchangeTrader>;
