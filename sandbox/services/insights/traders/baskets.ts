/*
 * Serves fixed groups of traders, whose members are worked out from the trader records on request
 * instead of being stored. membersOf is the common base: the summary, the trader list, the shared
 * positions and the signals of a basket all rest on the same selection. Rows for signals and
 * traders are borrowed from the signals and leaderboards modules, so a change of shape there shows
 * here as well.
 */
import { notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { marketNames } from '../../../world/markets/marketViews.ts';
import { isTrading } from '../../../world/markets/world.ts';
import { signalsOf } from '../../../world/traders/bigTrades.ts';
import { type Holding, profitOf, worthOf } from '../../../world/traders/holdings.ts';
import { allRecords, isSmart, rounded, sumOf, type TraderRecord } from '../../../world/traders/records.ts';
import { insightsRoutes, pageOf, paging } from '../asked.ts';
import { shownSignal } from '../signals/signals.ts';
import { toWinner } from './leaderboards.ts';

/** Groups of traders that can be followed together. */
const BASKETS = [
  { id: 1, name: 'Proven edge', category: null, isMember: isSmart },
  {
    id: 2,
    name: 'Sports desk',
    category: 'sports',
    isMember: (one: TraderRecord) => one.category === 'sports',
  },
  {
    id: 3,
    name: 'Coin watchers',
    category: 'crypto',
    isMember: (one: TraderRecord) => one.category === 'crypto',
  },
] as const;
type Basket = (typeof BASKETS)[number];

/**
 * Also caps traderCount and is the largest divisor that agreement can have.
 */
const MOST_MEMBERS = 12;

export function baskets(sandbox: Sandbox): void {
  // Bots are left out even when the basket's own test lets them in. The cut comes after sorting by
  // sharpe, so the best members stay, and the filter yields a new array, so sorting leaves the
  // shared records in their order.
  const membersOf = ({ isMember }: Basket) =>
    allRecords(sandbox)
      .filter((record) => isMember(record) && !record.isBot)
      .sort((one, other) => other.sharpe - one.sharpe)
      .slice(0, MOST_MEMBERS);
  const shownBasket = (basket: Basket) => {
    const members = membersOf(basket);
    const { id, name, category } = basket;
    // Each member weighs the same, however much they traded: 60, 70 and 65.5 give 65.2. The
    // divisor of at least 1 covers a basket without members.
    const winRate = rounded(sumOf(members, (one) => one.winRate) / Math.max(members.length, 1), 1);
    return { id, name, category, traderCount: members.length, winRate };
  };
  const needBasket = (id: string): Basket => {
    // Compared as text, so "1" finds a basket and "01" does not.
    const basket = BASKETS.find((one) => String(one.id) === id);
    if (!basket) throw notFound('This basket');
    return basket;
  };

  /** Outcomes that several members hold at once, the most agreed on first. */
  const consensusOf = (basket: Basket, origin: string) => {
    const members = membersOf(basket);
    // Keyed by token, not by market, so members on opposite outcomes of one market are not counted
    // as agreeing.
    const places = new Map<string, Holding[]>();
    for (const holding of members.flatMap(({ open }) => open)) {
      // Positions in markets that no longer trade cannot be followed, so they are skipped before
      // the count.
      if (!isTrading(sandbox, holding.market)) continue;
      const token = holding.market.tokenIds[holding.outcome];
      places.set(token, [...(places.get(token) ?? []), holding]);
    }
    return [...places]
      .flatMap(([tokenId, holdings]) => {
        const [first] = holdings;
        // One holder is no consensus, and the empty array makes flatMap drop the token. Below, 3
        // holdings among 12 members give an agreement of 0.25. Holdings are counted, so this
        // equals the share of members only if nobody has two open holdings in one token.
        if (!first || holdings.length < 2) return [];
        return [
          {
            ...marketNames(first.market, origin),
            tokenId,
            outcome: first.market.outcomes[first.outcome],
            holders: holdings.length,
            agreement: rounded(holdings.length / members.length, 4),
            currentPrice: first.price,
            totalValueUsd: rounded(sumOf(holdings, worthOf)),
            unrealizedPnlUsd: rounded(sumOf(holdings, profitOf)),
          },
        ];
      })
      .sort((one, other) => other.holders - one.holders || other.totalValueUsd - one.totalValueUsd);
  };

  insightsRoutes(sandbox, ({ get }) => {
    get('/baskets', {}, () => ({ baskets: BASKETS.map(shownBasket) }));
    get('/baskets/signals', paging, ({ query, origin }) => {
      // Gathered once before the walk over the signals, so that the members are not selected and
      // sorted again for each signal.
      const members = BASKETS.map((basket) => ({
        id: basket.id,
        wallets: membersOf(basket).map(({ trader }) => trader.wallet),
      }));
      const found = signalsOf(sandbox).flatMap((signal) => {
        const basketIds = members
          .filter(({ wallets }) => wallets.includes(signal.record.trader.wallet))
          .map(({ id }) => id);
        // A trader may belong to several baskets, for instance 1 and 2. The signal is then listed
        // once with both ids, and a signal from outside the baskets is dropped.
        return basketIds.length > 0 ? [{ ...shownSignal(signal, origin), basketIds }] : [];
      });
      return pageOf('signals', found, query);
    });
    get('/baskets/:id', {}, ({ named }) => {
      const basket = needBasket(named('id'));
      return { basket: { ...shownBasket(basket), traders: membersOf(basket).map(toWinner) } };
    });
    get('/baskets/:id/consensus', paging, ({ named, query, origin }) =>
      pageOf('consensus', consensusOf(needBasket(named('id')), origin), query),
    );
  });
}
