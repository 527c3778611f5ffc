/*
 * Builds two JSON reports: the worth of a person's holdings by chain, and a description of the
 * chains for the app. The portfolio starts from holdingsOf, keeps the tokens on reported chains
 * and prices the same amounts at two moments, so snapshots, totals and gain rest on one list. The
 * manifest joins the token catalogue with a local table of explorers. Neither keeps state, but the
 * portfolio depends on the sandbox clock.
 */
import { formatUnits } from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { type Json, Refusal } from '../api.ts';
import {
  CHAINS,
  type ChainKey,
  isChainKey,
  LISTED_TOKENS,
  type ListedToken,
  tokenPrice,
} from '../tokens/catalogue.ts';
import { assetKeyOf, assetOf, holdingsOf } from './holdings.ts';

/**
 * With 6 decimals, 1500000n gives raw "1500000" and formatted "1.5". raw is a string because JSON
 * cannot carry a bigint.
 */
export const quantityOf = (token: ListedToken, amount: bigint) => ({
  raw: String(amount),
  decimals: token.decimals,
  formatted: formatUnits(amount, token.decimals),
});

/** What the platform reports of a person's wallets. It leaves out Polygon, which the app reads for itself. */
export function portfolioOf(sandbox: Sandbox, personId: string, chain: string | undefined): Json {
  // Without a chain all four below are reported. Polygon is a ChainKey but not among them, so
  // asking for it gives no snapshots and totals of "0.00" rather than a refusal.
  if (chain !== undefined && !isChainKey(chain)) {
    throw new Refusal(400, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
  }
  const now = sandbox.now();
  const chains = (['solana', 'bsc', 'base', 'robinhood'] as const).filter((key) => !chain || key === chain);
  const isReported = (key: ChainKey) => chains.some((reported) => reported === key);
  const held = [...holdingsOf(sandbox, personId)].filter(([token]) => isReported(token.chainID));
  const valueAt = (token: ListedToken, amount: bigint, at: number) =>
    Number(formatUnits(amount, token.decimals)) * tokenPrice(token, at);
  const totalAt = (at: number) => held.reduce((sum, [token, amount]) => sum + valueAt(token, amount, at), 0);
  const total = totalAt(now);
  // The earlier total takes today's amounts at the prices of 24 hours ago, so money that came in
  // since does not count as gain. From 100 to 110 the gain is 10 and the percentage 10 / 100,
  // "10.00"; where the earlier total is zero, 1 takes its place as divisor.
  const gain = total - totalAt(now - 86_400_000);
  return {
    snapshots: chains.map((key) => ({
      chain: key,
      holdings: held
        .filter(([token]) => token.chainID === key)
        .map(([token, amount]) => ({
          asset: assetOf(token),
          assetKey: assetKeyOf(token),
          quantity: quantityOf(token, amount),
          name: token.name,
          symbol: token.symbol,
          logoUrl: token.logoURI,
          price: {
            priceUsd: String(tokenPrice(token, now)),
            valueUsd: valueAt(token, amount, now).toFixed(2),
            observedAt: new Date(now).toISOString(),
          },
          visibility: 'visible',
          visibilityReason: null,
          tokenProgram: key === 'solana' && !token.is_native ? 'spl-token' : null,
          capabilities: { send: true, swap: true },
        })),
    })),
    totals: { visibleUsd: total.toFixed(2), allPricedUsd: total.toFixed(2) },
    pnl: { totalUsd: gain.toFixed(2), percentage: ((gain / (total - gain || 1)) * 100).toFixed(2) },
  };
}

/**
 * The third entry is the path segment before an address, which on Solana is "account".
 */
const EXPLORERS: Record<ChainKey, [name: string, site: string, account: string]> = {
  solana: ['Solscan', 'https://solscan.io', 'account'],
  bsc: ['BscScan', 'https://bscscan.com', 'address'],
  base: ['BaseScan', 'https://basescan.org', 'address'],
  polygon: ['PolygonScan', 'https://polygonscan.com', 'address'],
  robinhood: ['Robinhood Chain Blockscout', 'https://robinhoodchain.blockscout.com', 'address'],
};

export function manifest(): Json {
  const chains = (Object.keys(CHAINS) as ChainKey[]).map((key) => {
    const { networkId, relayId, name } = CHAINS[key];
    const [explorer, site, account] = EXPLORERS[key];
    // Without a listed native token the coin fields are undefined and drop out of the JSON; the
    // chain itself stays in the list.
    const coin = LISTED_TOKENS.find((token) => token.chainID === key && token.is_native);
    return {
      key,
      family: key === 'solana' ? 'solana' : 'eip155',
      networkId,
      relayNetworkId: relayId,
      name,
      shortName: { bsc: 'BNB Chain', robinhood: 'Robinhood' }[key as string] ?? name,
      nativeAsset: {
        kind: 'native',
        symbol: coin?.symbol,
        name: coin?.name,
        decimals: coin?.decimals,
        icon: { url: coin?.logoURI, fallback: coin?.symbol },
      },
      explorer: {
        name: explorer,
        baseUrl: site,
        addressTemplate: `${site}/${account}/{address}`,
        transactionTemplate: `${site}/tx/{transaction}`,
        tokenTemplate: `${site}/token/{token}`,
      },
      icon: { url: coin?.logoURI, fallback: key === 'base' ? 'BASE' : coin?.symbol },
    };
  });
  return { schemaVersion: 3, chains };
}
