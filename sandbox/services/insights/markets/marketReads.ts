/*
 * Answers questions about one market, each path leading to one function of views.ts or the market
 * world. The inner market helper resolves the id and hands the market to that function, whose
 * result becomes the answer. Raw smart positions pass through shownPosition or are removed before
 * they leave.
 */
import { notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { marketOrderbook, needMarket } from '../../../world/markets/marketViews.ts';
import { toUnifiedMarket } from '../../../world/markets/unified.ts';
import { insightsRoutes } from '../asked.ts';
import {
  alphaOfMarket,
  badgesOf,
  concentrationOf,
  depthOf,
  edgeOf,
  riskOf,
  shownPosition,
  smartMoneyOf,
  smartPositions,
  smartPriceOf,
  spreadOf,
  tradeScoreOf,
  urgencyOf,
} from './views.ts';

/** An outcome by its name or its token. */
function needOutcome({ outcomes, tokenIds }: WorldMarket, name: string): 0 | 1 {
  // Token ids must match exactly, names in any case, so "YES" finds "Yes". The literal pair keeps
  // the result typed as 0 or 1, which the callers use as an index.
  for (const outcome of [0, 1] as const) {
    if (tokenIds[outcome] === name || outcomes[outcome].toLowerCase() === name.toLowerCase()) return outcome;
  }
  throw notFound('This outcome');
}

export function shownSmartMoney(sandbox: Sandbox, market: WorldMarket) {
  // The raw positions hold whole trader records and markets; the shown form replaces them under
  // the same name.
  const { positions, ...summary } = smartMoneyOf(sandbox, market);
  return { ...summary, positions: positions.map(shownPosition) };
}

/** What the analytics API tells of one market. */
export function marketReads(sandbox: Sandbox): void {
  const direction = (market: WorldMarket) => {
    const { positions: _, ...summary } = smartMoneyOf(sandbox, market);
    return summary;
  };
  insightsRoutes(sandbox, ({ get }) => {
    // Registers a read without query parameters: the empty readers make insightsRoutes refuse any
    // that is given. The market is resolved before tell runs, so tell can count on having one.
    const market = (path: string, tell: (sandbox: Sandbox, market: WorldMarket) => unknown) =>
      get(path, {}, ({ named }) => tell(sandbox, needMarket(sandbox, named('id'))));

    market('/market/:id/trade-score', tradeScoreOf);
    market('/market/:id/risk', riskOf);
    market('/market/:id/urgency', urgencyOf);
    market('/market/:id/badges', badgesOf);
    market('/market/:id/edge-score', edgeOf);
    market('/market/:id/alpha', alphaOfMarket);
    market('/market/:id/orderbook', marketOrderbook);
    market('/market/:id/smart-money-direction', (_, one) => direction(one));
    // Trade score and badges are spread flat into the answer, while the others sit under their own
    // names. Both spreads carry the same conditionId, so their order doesn't matter.
    market('/market/:id/intelligence', (_, one) => ({
      ...tradeScoreOf(sandbox, one),
      risk: riskOf(sandbox, one),
      urgency: urgencyOf(sandbox, one),
      smartMoney: direction(one),
      alpha: alphaOfMarket(sandbox, one),
      ...badgesOf(sandbox, one),
    }));
    get('/market/:id/detail', {}, ({ named, origin }) =>
      toUnifiedMarket(sandbox, needMarket(sandbox, named('id')), { origin, includeCombos: false }),
    );
    // Both functions default to the first outcome; here the path names it, and needOutcome throws
    // for a name that fits neither.
    for (const [name, tell] of [
      ['liquidity', depthOf],
      ['spread', spreadOf],
    ] as const) {
      get(`/market/:id/${name}/:outcome`, {}, ({ named }) => {
        const one = needMarket(sandbox, named('id'));
        return tell(sandbox, one, needOutcome(one, named('outcome')));
      });
    }

    market('/markets/:id/smart-money', shownSmartMoney);
    market('/smart-money/market/:id', shownSmartMoney);
    market('/markets/:id/smart-money-price', smartPriceOf);
    market('/markets/:id/smart-money-positions', (_, one) => ({
      conditionId: one.conditionId,
      positions: smartPositions(sandbox, one).map(shownPosition),
    }));
    market('/smart-money/concentration/:id', concentrationOf);
  });
}
