/*
 * Writes short English texts about a market or event and serves them as posts under /ai/. The
 * about helper finds the market named in the body, lets a function write the text, and wraps it
 * with written. Most texts open with or consist of standing, so a decided market reads as decided
 * in each of those.
 */
import { needText, notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { needMarket } from '../../../world/markets/marketViews.ts';
import { tradingQuote } from '../../../world/markets/quotes.ts';
import { findEvent, opensAt, quoteOf, resolutionOf } from '../../../world/markets/world.ts';
import { day } from '../../assistant/answers/wording.ts';
import { insightsRoutes } from '../asked.ts';
import { riskOf, smartMoneyOf } from './views.ts';

/**
 * Rounds to whole cents, so 0.625 reads as 63¢.
 */
const cents = (price: number) => `${Math.round(price * 100)}¢`;

/**
 * Keyed by the factor names of riskOf; a factor without an entry here would add no sentence.
 */
const RISKS: Record<string, string> = {
  WIDE_SPREAD: 'Buying and selling right away costs more than usual.',
  THIN_BOOK: 'Few shares are on offer, so a larger order moves the price.',
  DISPUTED_RULES: 'People may disagree about how this is decided.',
  LONG_WAIT: 'Money stays in this question for months.',
};

/** Short texts about markets and events, written from the same figures that the other reads tell. */
export function writtenTexts(sandbox: Sandbox): void {
  const standing = (market: WorldMarket) => {
    const resolution = resolutionOf(sandbox, market);
    // The split must be asked before the winner, or a 50/50 result would be told as a win for one
    // outcome.
    if (resolution?.isSplit) return `"${market.question}" was decided 50/50.`;
    if (resolution) return `"${market.question}" was decided: ${market.outcomes[resolution.winner]}.`;
    return `${market.outcomes[0]} stands at ${cents(quoteOf(sandbox, market).price)} on "${market.question}".`;
  };
  const written = (text: string, names: object) => ({
    ...names,
    text,
    generatedAt: new Date(sandbox.now()).toISOString(),
  });

  insightsRoutes(sandbox, ({ post }) => {
    const about = (path: string, tell: (market: WorldMarket) => string) =>
      post(`/ai/${path}`, ['marketId'], (body) => {
        // The id is checked as text and resolved before any writing starts. The answer repeats it
        // just as the caller sent it, next to the conditionId.
        const market = needMarket(sandbox, needText(body, 'marketId'));
        return written(tell(market), { marketId: body.marketId, conditionId: market.conditionId });
      });

    about('market-summary', (market) => {
      const { direction } = smartMoneyOf(sandbox, market);
      const lean = direction ? ` People with a good record lean towards ${direction}.` : '';
      return `${standing(market)}${lean}`;
    });
    about('trend-explanation', (market) => {
      // Never looks back past the opening: a market opened 5 hours ago is compared with its
      // opening price.
      const before = tradingQuote(market, Math.max(sandbox.now() - DAY, opensAt(market.event))).price;
      return `${standing(market)} A day ago it was ${cents(before)}.`;
    });
    about('risk-factors', (market) => {
      const { factors } = riskOf(sandbox, market);
      // Without factors the joined text is empty, and the fallback sentence takes its place.
      return factors.map((factor) => RISKS[factor]).join(' ') || 'Nothing stands out.';
    });
    about('resolution-analysis', (market) =>
      resolutionOf(sandbox, market)
        ? standing(market)
        : `This is decided on ${day(market.event.endsAt)}. ${market.event.description}`,
    );
    post('/ai/event-summary', ['eventId'], (body) => {
      const event = findEvent(sandbox, needText(body, 'eventId'));
      if (!event) throw notFound('This event');
      // At most the first three markets are told, in the event's own order.
      const lines = event.markets.slice(0, 3).map(standing);
      return written(lines.join(' '), { eventId: body.eventId });
    });
  });
}
