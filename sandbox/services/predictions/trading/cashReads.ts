import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import type { PredictionCash } from '../../../../src/core/predictions/accounts/positionsAndCash.ts';
import { backend } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { findMarket, quoteOf } from '../../../world/markets/world.ts';
import { cashOf, decimalText } from '../../../world/money/pockets.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { positionsOf, venueAccountOf } from '../../../world/venue/venueAccount.ts';
import { scoringMarket } from './rewards.ts';

/** Balances and the reads of a person's own account on the venue that trading itself does not need. */
export function cashReads(sandbox: Sandbox): void {
  const v1 = (path: string) => `/v1${path}`;
  backend(sandbox, (routes) => {
    routes.get(v1(predictionsPaths.cash), (c) => {
      const { polymarket, hyperliquid } = cashOf(sandbox, requireCaller(sandbox, c).id);
      const pockets = [polymarket, hyperliquid];
      const sum = (field: 'total' | 'free' | 'held') =>
        decimalText(pockets.reduce((total, pocket) => total + pocket[field], 0n));
      const cash: PredictionCash = {
        version: 'prediction-cash-v1',
        nominalTotalUsd: sum('total'),
        availableTotalUsd: sum('free'),
        reservedTotalUsd: sum('held'),
        pendingTotalUsd: '0',
        pockets: pockets.map(({ pocket, free, held }) => ({
          pocket,
          availableUsd: decimalText(free),
          reservedUsd: decimalText(held),
          pendingUsd: '0',
          state: 'complete',
          observedAt: new Date(sandbox.now()).toISOString(),
        })),
      };
      return c.json(cash);
    });

    routes.get(v1(predictionsPaths.balance), (c) => {
      const { polymarket } = cashOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({ balance: polymarket.usable.toString(), decimals: 6 });
    });

    routes.get('/v1/predictions/orders/:id/scoring', (c) => {
      const { orders } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      const order = orders.find(({ id }) => id === c.req.param('id'));
      return c.json({ scoring: order !== undefined && scoringMarket(sandbox, order) !== undefined });
    });

    routes.get('/v1/predictions/polymarket/markets/positions', (c) => {
      const person = requireCaller(sandbox, c);
      const market = findMarket(sandbox, c.req.query('market') ?? '');
      const held = positionsOf(sandbox, person.id).filter(
        ({ place, shares }) => place.market === market && shares > 0,
      );
      return c.json(
        held.map(({ tokenId, place, shares, cost, realized }) => {
          const { price } = quoteOf(sandbox, place.market);
          const curPrice = Number((place.outcome === 0 ? price : 1 - price).toFixed(4));
          return {
            asset: tokenId,
            conditionId: place.market.conditionId,
            outcome: place.market.outcomes[place.outcome],
            outcomeIndex: place.outcome,
            size: shares,
            avgPrice: cost / shares,
            curPrice,
            currentValue: shares * curPrice,
            realizedPnl: realized,
          };
        }),
      );
    });
  });
}
