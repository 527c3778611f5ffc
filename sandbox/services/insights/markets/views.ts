/*
 * Works out scores, labels and sums for one market from quotes, order books, trader records and
 * signals. The figures build on each other: smartPositions feeds smartMoneyOf and smartPriceOf,
 * the price gives the edge, and edge and risk together give the trade score. A changed threshold
 * therefore also moves the results built on it. Time comes from the sandbox's clock, and nothing
 * is stored between calls.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, HOUR, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { holdersOf } from '../../../world/markets/marketViews.ts';
import { bookOf, isDisputed, type Quote } from '../../../world/markets/quotes.ts';
import { isTrading, opensAt, quoteOf, volumeOf } from '../../../world/markets/world.ts';
import { alphaOf, signalsOf } from '../../../world/traders/bigTrades.ts';
import { costOf, type Holding, profitOf, worthOf } from '../../../world/traders/holdings.ts';
import { allRecords, isSmart, rounded, sumOf, type TraderRecord } from '../../../world/traders/records.ts';

/** What the analytics say of one market. Every figure is worked out here, and the answers are put together from them. */

const within = (value: number) => Math.round(Math.min(Math.max(value, 0), 100));

/**
 * Keeps a holding together with its owner's record, since shownPosition needs the wallet and skill
 * level as well as the shares.
 */
interface SmartPosition {
  record: TraderRecord;
  holding: Holding;
}

/** Open positions of people with an edge, the largest first. */
export function smartPositions(sandbox: Sandbox, market?: WorldMarket): SmartPosition[] {
  // One record yields a pair for each open holding. Markets are compared by identity, so pass the
  // same object that the holdings point to; a copy with equal fields would match nothing.
  return allRecords(sandbox)
    .filter(isSmart)
    .flatMap((record) => record.open.map((holding) => ({ record, holding })))
    .filter(({ holding }) => market === undefined || holding.market === market)
    .sort((one, other) => worthOf(other.holding) - worthOf(one.holding));
}

/**
 * Rounding happens here, at the way out; sums elsewhere use the unrounded holdings.
 */
export const shownPosition = ({ record, holding }: SmartPosition) => ({
  address: record.trader.wallet,
  skillLevel: record.skillLevel,
  conditionId: holding.market.conditionId,
  tokenId: holding.market.tokenIds[holding.outcome],
  outcome: holding.market.outcomes[holding.outcome],
  shares: holding.shares,
  avgPrice: rounded(holding.avgPrice, 4),
  currentPrice: holding.price,
  valueUsd: rounded(worthOf(holding)),
  unrealizedPnlUsd: rounded(profitOf(holding)),
});

/** Where the people with an edge have their money. */
export function smartMoneyOf(sandbox: Sandbox, market: WorldMarket) {
  const positions = smartPositions(sandbox, market);
  const worth = (outcome: 0 | 1) =>
    sumOf(
      positions.filter(({ holding }) => holding.outcome === outcome),
      ({ holding }) => worthOf(holding),
    );
  const [first, second] = [worth(0), worth(1)];
  const total = first + second;
  // The lead runs from -1 to 1: 300 on the first outcome and 100 on the second give 200 / 400 =
  // 0.5. With no money at all it is 0, which avoids dividing by zero.
  const lead = total > 0 ? (first - second) / total : 0;
  // A lead below 0.1 either way names no direction, though strength still reports it: 105 against
  // 95 is 0.05, so null.
  const direction = Math.abs(lead) < 0.1 ? null : market.outcomes[lead > 0 ? 0 : 1];
  return {
    conditionId: market.conditionId,
    direction,
    strength: rounded(Math.abs(lead), 4),
    totalValueUsd: rounded(total),
    outcomes: market.outcomes.map((outcome, index) => ({
      outcome,
      valueUsd: rounded(index === 0 ? first : second),
    })),
    positions,
  };
}

/** What the first outcome is worth to people with an edge: the price they paid, weighed by their money. */
export function smartPriceOf(sandbox: Sandbox, market: WorldMarket) {
  const { price } = quoteOf(sandbox, market);
  const positions = smartPositions(sandbox, market).map(({ holding }) => holding);
  const cost = sumOf(positions, costOf);
  // Prices paid for the second outcome are turned round to speak of the first. 100 dollars at 0.6
  // on the first and 300 at 0.3 on the second give (60 + 210) / 400 = 0.675.
  const paid = sumOf(
    positions,
    (holding) => costOf(holding) * (holding.outcome === 0 ? holding.avgPrice : 1 - holding.avgPrice),
  );
  // Without positions the market's own price stands in, which makes the edge 0.
  const smartPrice = cost > 0 ? rounded(paid / cost, 4) : price;
  const edge = rounded(smartPrice - price, 4);
  return { conditionId: market.conditionId, marketPrice: price, smartPrice, edge };
}

export function edgeOf(sandbox: Sandbox, market: WorldMarket) {
  const { conditionId, edge } = smartPriceOf(sandbox, market);
  // The score drops the sign and the edge keeps it: an edge of -0.08 scores 40, and 0.2 or more
  // either way reaches the cap of 100.
  return { conditionId, edge, edgeScore: within(Math.abs(edge) * 500) };
}

/** The bid and ask of one outcome; the second one's are the first one's from the other side. */
function topOf({ bid, ask }: Quote, outcome: 0 | 1) {
  // With one side missing both are given as null, so callers never see half a quote.
  if (bid === null || ask === null) return { bid: null, ask: null };
  // Buying one outcome mirrors selling the other, so the two swap places: 0.40 and 0.43 become a
  // bid of 0.57 and an ask of 0.60.
  return outcome === 0 ? { bid, ask } : { bid: rounded(1 - ask, 4), ask: rounded(1 - bid, 4) };
}

export function spreadOf(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1 = 0) {
  const { bid, ask } = topOf(quoteOf(sandbox, market), outcome);
  const spread = bid === null || ask === null ? null : rounded(ask - bid, 4);
  const names = { conditionId: market.conditionId, tokenId: market.tokenIds[outcome] };
  return { ...names, outcome: market.outcomes[outcome], bid, ask, spread };
}

export function depthOf(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1 = 0) {
  // A market that isn't trading gets an empty book, so its depths and levels come out as 0.
  const { bids, asks } = isTrading(sandbox, market)
    ? bookOf(market, outcome, sandbox.now())
    : { bids: [], asks: [] };
  const dollars = (levels: typeof bids) => rounded(sumOf(levels, ({ price, size }) => price * size));
  return {
    conditionId: market.conditionId,
    tokenId: market.tokenIds[outcome],
    outcome: market.outcomes[outcome],
    bidDepthUsd: dollars(bids),
    askDepthUsd: dollars(asks),
    levels: bids.length + asks.length,
  };
}

export function riskOf(sandbox: Sandbox, market: WorldMarket) {
  const { spread } = spreadOf(sandbox, market);
  // Each factor adds 25 points, so two give 50 and MEDIUM, three give HIGH. A missing spread
  // counts as wide. The names are also keys of RISKS in writtenTexts.ts and must change together.
  const factors = [
    ...(spread === null || spread > 0.015 ? ['WIDE_SPREAD'] : []),
    ...(market.event.liquidity < 30_000 ? ['THIN_BOOK'] : []),
    ...(isDisputed(market.event) ? ['DISPUTED_RULES'] : []),
    ...(market.event.endsAt - sandbox.now() > 60 * DAY ? ['LONG_WAIT'] : []),
  ];
  const riskScore = factors.length * 25;
  const level = riskScore >= 75 ? 'HIGH' : riskScore >= 50 ? 'MEDIUM' : 'LOW';
  return { conditionId: market.conditionId, riskScore, level, factors };
}

export function urgencyOf(sandbox: Sandbox, market: WorldMarket) {
  const hoursLeft = rounded(Math.max(market.event.endsAt - sandbox.now(), 0) / HOUR, 1);
  const isOpen = isTrading(sandbox, market);
  // CLOSED is tested first, since a market can stop trading with hours left. The bounds are
  // strict: exactly 6 hours is MEDIUM.
  const level = !isOpen ? 'CLOSED' : hoursLeft < 6 ? 'HIGH' : hoursLeft < 72 ? 'MEDIUM' : 'LOW';
  const endDate = new Date(market.event.endsAt).toISOString();
  return { conditionId: market.conditionId, level, hoursLeft, endDate };
}

export function tradeScoreOf(sandbox: Sandbox, market: WorldMarket) {
  const { edgeScore } = edgeOf(sandbox, market);
  const { riskScore } = riskOf(sandbox, market);
  const isOpen = isTrading(sandbox, market);
  // Edge and lack of risk weigh the same: an edge score of 40 and a risk of 25 give 20 + 37.5,
  // rounded to 58. A market that isn't trading scores 0 whatever its parts.
  const tradeScore = isOpen ? within(edgeScore * 0.5 + (100 - riskScore) * 0.5) : 0;
  return { conditionId: market.conditionId, tradeScore, edgeScore, riskScore };
}

export function alphaOfMarket(sandbox: Sandbox, market: WorldMarket) {
  const signals = signalsOf(sandbox).filter((signal) => signal.market === market);
  // The leading 0 covers a market without signals, where Math.max would otherwise give -Infinity.
  const alphaScore = Math.max(0, ...signals.map((signal) => alphaOf(signal).alphaScore));
  return { conditionId: market.conditionId, alphaScore, signalCount: signals.length };
}

/** How today's trading compares with the market's usual day. */
export function volumeAnomalyOf(sandbox: Sandbox, market: WorldMarket) {
  const { event } = market;
  // Days stop counting when the event ends, and a young event counts as one full day. 70,000
  // traded in 7 days makes 10,000 usual; 25,000 today is then an anomaly of 2.5.
  const days = Math.max((Math.min(sandbox.now(), event.endsAt) - opensAt(event)) / DAY, 1);
  const usualVolume = Math.round(volumeOf(event, sandbox.now()) / days);
  const anomaly = rounded(event.volume24h / Math.max(usualVolume, 1));
  return { conditionId: market.conditionId, volume24h: event.volume24h, usualVolume, anomaly };
}

/** How closely a market is watched by money; the first tier is the deepest. */
export const MARKET_TIERS = ['A', 'B', 'C'] as const;
/**
 * The bounds are strict, so a liquidity of exactly 200,000 is B.
 */
export const tierOf = ({ event }: WorldMarket): (typeof MARKET_TIERS)[number] =>
  event.liquidity > 200_000 ? 'A' : event.liquidity > 50_000 ? 'B' : 'C';

export function badgesOf(sandbox: Sandbox, market: WorldMarket) {
  const { spread } = spreadOf(sandbox, market);
  const badges = [
    ...(tierOf(market) === 'A' ? ['DEEP_BOOK'] : []),
    ...(spread !== null && spread <= 0.01 ? ['TIGHT_SPREAD'] : []),
    ...(urgencyOf(sandbox, market).level === 'HIGH' ? ['CLOSING_SOON'] : []),
    ...(smartMoneyOf(sandbox, market).strength > 0.5 ? ['SMART_MONEY'] : []),
  ];
  return { conditionId: market.conditionId, badges };
}

/** How much of each outcome its largest holders have. */
export function concentrationOf(sandbox: Sandbox, market: WorldMarket) {
  return {
    conditionId: market.conditionId,
    outcomes: ([0, 1] as const).map((outcome) => {
      const holders = holdersOf(sandbox, market, outcome);
      const all = sumOf(holders, ({ shares }) => shares);
      // Relies on holdersOf giving the largest holders first; the first five are taken as they
      // come.
      const largest = sumOf(holders.slice(0, 5), ({ shares }) => shares);
      return {
        outcome: market.outcomes[outcome],
        holders: holders.length,
        topFiveShare: rounded(largest / all, 4),
      };
    }),
  };
}
