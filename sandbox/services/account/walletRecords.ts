/*
 * Answers the older wallet routes by asking the newer platform routes of the same app and
 * reshaping what they say. A request passes through fromPlatform, which checks the caller and
 * forwards the authorization header; then retell flattens the portfolio, or pageOf cuts the
 * activities into pages. No wallet data is kept here.
 */
import type { Context } from 'hono';
import { backend, pageOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';

/**
 * The part of the platform's answer that retell reads. Prices and formatted quantities come as
 * text and become numbers there.
 */
interface PlatformPortfolio {
  snapshots: {
    chain: string;
    holdings: {
      asset: { kind: string; address?: string };
      quantity: { raw: string; decimals: number; formatted: string };
      name?: string;
      symbol: string;
      logoUrl?: string;
      price: { priceUsd: string; valueUsd: string };
      visibility: string;
    }[];
  }[];
  totals: { visibleUsd: string };
  pnl?: { totalUsd: string; percentage: string };
}

/** The older reads of a person's wallets. They retell what the chain platform says, so both always agree. */
export function walletRecords(sandbox: Sandbox): void {
  const fromPlatform = async <Answer>(c: Context, path: string): Promise<Answer> => {
    requireCaller(sandbox, c);
    // The inner request goes through the app's own routing and knows nothing of the outer one, so
    // the header must be passed on for the platform to see who is asking.
    const headers = { authorization: c.req.header('authorization') ?? '' };
    const answer = await sandbox.app.request(path, { headers });
    return (await answer.json()) as Answer;
  };

  backend(sandbox, (routes) => {
    routes.get('/wallet-portfolio', async (c) =>
      c.json(retell(await fromPlatform<PlatformPortfolio>(c, '/api/v2/portfolio'))),
    );

    routes.get('/walletHistory', async (c) => {
      const { activities } = await fromPlatform<{ activities: unknown[] }>(c, '/api/v2/activity');
      const { items, pagination } = pageOf(c, activities);
      // The total comes from the pagination, since the items are just one page of the history.
      return c.json({ success: true, transactions: items, total: pagination.total });
    });

    // Nobody here collects any.
    routes.get('/nfts', (c) => {
      requireCaller(sandbox, c);
      return c.json({ success: true, nfts: [] });
    });
  });
}

function retell({ snapshots, totals, pnl }: PlatformPortfolio) {
  // These rows cannot say that they are hidden or spam, so such holdings are left out.
  const holdings = snapshots
    .flatMap(({ chain, holdings }) =>
      holdings.map((held) => ({ ...held, chain, address: held.asset.address ?? `${chain}:native` })),
    )
    .filter(({ visibility }) => visibility === 'visible');
  // A holding with raw "1500000", 6 decimals and formatted "1.5" keeps its balance as the text
  // "1500000" and gets a uiAmount of 1.5. Native coins have no contract address, so theirs reads
  // like "solana:native". The userBalance is the platform's own total, not a sum of these rows,
  // and userPNL is absent when the platform sends no pnl.
  return {
    userPortfolio: holdings.map(({ chain, address, asset, quantity, price, ...held }) => ({
      address,
      decimals: quantity.decimals,
      balance: quantity.raw,
      uiAmount: Number(quantity.formatted),
      chainID: chain,
      name: held.name,
      symbol: held.symbol,
      logoURI: held.logoUrl ?? '',
      holders: 0,
      categories: [],
      priceUsd: Number(price.priceUsd),
      valueUsd: Number(price.valueUsd),
      is_native: asset.kind === 'native',
      verified: true,
    })),
    walletBalances: Object.fromEntries(
      holdings.map(({ address, quantity }) => [address.toLowerCase(), Number(quantity.formatted)]),
    ),
    userBalance: Number(totals.visibleUsd),
    ...(pnl && {
      userPNL: { totalPnL: Number(pnl.totalUsd), percentageChange: Number(pnl.percentage) },
    }),
  };
}
