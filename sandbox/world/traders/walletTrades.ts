import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../markets/catalogue/worldModel.ts';
import { findToken, resolutionOf } from '../markets/world.ts';
import { crowdTrades } from '../social/crowdTrades.ts';
import { venueAccountOf } from '../venue/venueAccount.ts';
import type { Holding } from './holdings.ts';

/** Something that a wallet bought or sold. */
export interface WalletTrade {
  id: string;
  market: WorldMarket;
  outcome: 0 | 1;
  side: 'BUY' | 'SELL';
  shares: number;
  price: number;
  at: number;
}

const newestFirst = (trades: WalletTrade[]) => trades.sort((one, other) => other.at - one.at);

/** How a holding came about, and how it was given up, unless the verdict ended it. */
function tradesBehind(sandbox: Sandbox, wallet: string, holding: Holding): WalletTrade[] {
  const { market, outcome, shares, avgPrice, price, openedAt, closedAt } = holding;
  const trade = (side: WalletTrade['side'], at: number, paid: number): WalletTrade => {
    const id = `0x${digest('trade', wallet, market.tokenIds[outcome], side)}`;
    return { id, market, outcome, side, shares, price: paid, at };
  };
  const bought = trade('BUY', openedAt, avgPrice);
  const decidedAt = resolutionOf(sandbox, market)?.at ?? Number.POSITIVE_INFINITY;
  return closedAt === undefined || closedAt >= decidedAt
    ? [bought]
    : [bought, trade('SELL', closedAt, price)];
}

/** What one of the crowd traded: what the markets' own lists tell, and what led to the wallet's holdings. */
export function tradesOfCrowd(sandbox: Sandbox, wallet: string, holdings: readonly Holding[]): WalletTrade[] {
  const listed = crowdTrades(sandbox)
    .filter((one) => one.wallet === wallet)
    .map(({ market, trade: { id, outcome, side, shares, price, at } }) => {
      return { id, market, outcome, side, shares, price, at };
    });
  return newestFirst([...listed, ...holdings.flatMap((holding) => tradesBehind(sandbox, wallet, holding))]);
}

/** What a person of this sandbox traded, from their own fills. */
export const tradesOfHolder = (sandbox: Sandbox, holder: string): WalletTrade[] =>
  newestFirst(
    venueAccountOf(sandbox, holder).fills.flatMap(({ side, tokenId, shares, price, at, hash, isMove }) => {
      const place = findToken(sandbox, tokenId);
      if (!place || side === 'REDEEM' || isMove) return [];
      return [{ id: hash, market: place.market, outcome: place.outcome, side, shares, price, at }];
    }),
  );
