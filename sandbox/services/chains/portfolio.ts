/*
 * Builds two JSON answers: what a person's wallets hold, and which chains there are. Holdings come
 * from the listed tokens and the stray ones, and are brought into one shape before they are
 * filtered by chain, valued at a given moment and described. The manifest joins the chain
 * catalogue with the explorer table. Its levers flip a flag in the sandbox's state, which the
 * manifest reads again on each call and the portfolio does not look at.
 */
import { formatUnits, getAddress } from 'viem';
import { type Json, Refusal } from '../../api.ts';
import { addLever } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { withGaps } from '../../world/gaps.ts';
import { assetKeyOf, assetOf, holdingsOf } from '../../world/money/holdings.ts';
import {
  CHAINS,
  type ChainKey,
  isChainKey,
  LISTED_TOKENS,
  type ListedToken,
  tokenPrice,
} from '../../world/tokens/catalogue.ts';
import { STRAY_TOKENS, type StrayToken } from '../../world/tokens/strayTokens.ts';

/**
 * The raw amount goes out as a string because JSON has no bigint. With 6 decimals, 1250000n gives
 * raw 1250000 and formatted 1.25.
 */
export const quantityOf = ({ decimals }: Pick<ListedToken, 'decimals'>, amount: bigint) => ({
  raw: String(amount),
  decimals,
  formatted: formatUnits(amount, decimals),
});

/** The platform leaves out Polygon, which the app reads for itself. */
const REPORTED_CHAINS: readonly ChainKey[] = ['solana', 'bsc', 'base', 'robinhood'];

interface Holding extends StrayToken {
  amount: bigint;
  asset: Json;
  assetKey: string;
  logoURI?: string;
}

/**
 * Puts listed tokens first and strays after them. Only strays are dropped for a zero balance here;
 * listed holdings pass through as holdingsOf gives them.
 */
function heldBy(sandbox: Sandbox, personId: string): Holding[] {
  const listed = [...holdingsOf(sandbox, personId)].map(
    ([token, amount]): Holding => ({
      ...token,
      amount,
      asset: assetOf(token),
      assetKey: assetKeyOf(token),
      visibility: 'visible',
      visibilityReason: null,
      hasPrice: true,
    }),
  );
  // The EVM account serves for every stray token, and getAddress below throws on anything but an
  // EVM address, so STRAY_TOKENS can hold no Solana token.
  const { evm } = accountsOf(sandbox, personId);
  const strays = STRAY_TOKENS.map((token): Holding => {
    // Addresses that are not in the catalogue come as the indexer writes them, with their checksum.
    const address = getAddress(token.address);
    return {
      ...token,
      amount: balanceOf(sandbox, token.chainID, evm, token.address),
      asset: { chain: token.chainID, kind: 'token', address },
      assetKey: `${token.chainID}:token:${address}`,
    };
  });
  return [...listed, ...strays.filter(({ amount }) => amount > 0n)];
}

/**
 * An unpriced token counts as 0 without tokenPrice being asked. For a priced one, 1500000n with 6
 * decimals at a price of 2 makes 3.
 */
const valueAt = (held: Holding, at: number) =>
  held.hasPrice ? Number(formatUnits(held.amount, held.decimals)) * tokenPrice(held, at) : 0;

const totalAt = (holdings: Holding[], at: number) =>
  holdings.reduce((sum, held) => sum + valueAt(held, at), 0);

/**
 * Prices and values leave as strings, and only the value is rounded to cents. Sending is offered
 * for every holding, but swapping needs both a price and visibility.
 */
function describe(held: Holding, now: number): Json {
  const described = {
    asset: held.asset,
    assetKey: held.assetKey,
    quantity: quantityOf(held, held.amount),
    name: held.name,
    symbol: held.symbol,
    logoUrl: held.logoURI,
    price: held.hasPrice
      ? {
          priceUsd: String(tokenPrice(held, now)),
          valueUsd: valueAt(held, now).toFixed(2),
          observedAt: new Date(now).toISOString(),
        }
      : { priceUsd: '', valueUsd: '' },
    visibility: held.visibility,
    visibilityReason: held.visibilityReason,
    tokenProgram: held.chainID === 'solana' && held.asset.kind === 'token' ? 'spl-token' : null,
    capabilities: { send: true, swap: held.hasPrice && held.visibility === 'visible' },
  };
  return withGaps(described, held.assetKey, {
    assetKey: undefined,
    name: undefined,
    logoUrl: undefined,
  });
}

/** What the platform reports of a person's wallets. */
export function portfolioOf(sandbox: Sandbox, personId: string, chain: string | undefined): Json {
  // Without a chain, all reported ones are covered. A known chain outside REPORTED_CHAINS, such as
  // polygon, is not refused: it gives no snapshots and totals of 0.00.
  if (chain !== undefined && !isChainKey(chain)) {
    throw new Refusal(400, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
  }
  // Read once, so that all prices, totals and times in the answer belong to the same moment.
  const now = sandbox.now();
  const chains = REPORTED_CHAINS.filter((key) => !chain || key === chain);
  const holdings = heldBy(sandbox, personId).filter(({ chainID }) => chains.includes(chainID));
  const visible = holdings.filter(({ visibility }) => visibility === 'visible');
  const total = totalAt(visible, now);
  // Today's amounts are valued at the prices of 24 hours ago, so the gain shows price changes
  // alone, not what was sent or received since.
  const gain = total - totalAt(visible, now - 86_400_000);
  // Each chosen chain gets a snapshot, even with no holdings. Hidden tokens that have a price
  // count only in allPricedUsd. The percentage is measured against the earlier value: a total of
  // 110 with a gain of 10 gives 10 / 100, so 10.00. The 1 steps in when the earlier value is 0, so
  // an empty wallet gives 0.00 and not NaN.
  const portfolio = {
    snapshots: chains.map((key) => ({
      chain: key,
      holdings: holdings.filter(({ chainID }) => chainID === key).map((held) => describe(held, now)),
    })),
    totals: { visibleUsd: total.toFixed(2), allPricedUsd: totalAt(holdings, now).toFixed(2) },
    pnl: { totalUsd: gain.toFixed(2), percentage: ((gain / (total - gain || 1)) * 100).toFixed(2) },
  };
  return withGaps(portfolio, personId, { pnl: undefined });
}

/**
 * The third entry is the path segment of an account page, which differs on Solscan. The Record
 * type demands a row here for each new ChainKey.
 */
const EXPLORERS: Record<ChainKey, [name: string, site: string, account: string]> = {
  solana: ['Solscan', 'https://solscan.io', 'account'],
  bsc: ['BscScan', 'https://bscscan.com', 'address'],
  base: ['BaseScan', 'https://basescan.org', 'address'],
  polygon: ['PolygonScan', 'https://polygonscan.com', 'address'],
  robinhood: ['Robinhood Chain Blockscout', 'https://robinhoodchain.blockscout.com', 'address'],
};

const published = defineState(() => ({ hasReportedChains: true }));

export function manifest(sandbox: Sandbox): Json {
  // With the flag off, only chains outside REPORTED_CHAINS remain, which leaves polygon.
  const keys = (Object.keys(CHAINS) as ChainKey[]).filter(
    (key) => published(sandbox).hasReportedChains || !REPORTED_CHAINS.includes(key),
  );
  const chains = keys.map((key) => {
    const { networkId, relayId, name } = CHAINS[key];
    const [explorer, site, account] = EXPLORERS[key];
    const coin = LISTED_TOKENS.find((token) => token.chainID === key && token.is_native);
    // In the explorer templates, site and path are filled in here, but the words in single braces
    // are plain text for the reader of the manifest to replace.
    return {
      key,
      family: key === 'solana' ? 'solana' : 'eip155',
      networkId,
      // An EVM chain goes by the same number there.
      ...(key === 'solana' && { relayNetworkId: relayId }),
      name,
      shortName: { bsc: 'BNB Chain', robinhood: 'Robinhood' }[key as string] ?? name,
      nativeAsset: {
        kind: 'native',
        symbol: coin?.symbol,
        name: coin?.name,
        decimals: coin?.decimals,
        icon: { url: coin?.logoURI, fallback: coin?.symbol },
      },
      explorer: withGaps(
        {
          name: explorer,
          baseUrl: site,
          addressTemplate: `${site}/${account}/{address}`,
          transactionTemplate: `${site}/tx/{transaction}`,
          tokenTemplate: `${site}/token/{token}`,
        },
        key,
        { addressTemplate: undefined, transactionTemplate: undefined, tokenTemplate: undefined },
      ),
      icon: {
        url: `http://localhost:8787/chains/${key}.png`,
        fallback: key === 'base' ? 'BASE' : coin?.symbol,
      },
    };
  });
  return { schemaVersion: 3, chains };
}

export function manifestLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/manifest/without-portfolio',
    name: 'Shrink the chain manifest',
    about:
      'The manifest names no chain that has a portfolio, so an app that reads it uses the older wallet endpoint.',
    fields: {},
    run() {
      published(sandbox).hasReportedChains = false;
      return { message: 'The manifest names only Polygon.' };
    },
  });

  addLever(sandbox, {
    path: '/manifest/without-portfolio',
    method: 'DELETE',
    name: 'Restore the chain manifest',
    about: 'The manifest names every chain again.',
    fields: {},
    run() {
      published(sandbox).hasReportedChains = true;
      return { message: 'The manifest is whole.' };
    },
  });
}
