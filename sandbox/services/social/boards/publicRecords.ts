/*
 * Serves the figures of one wallet over a chosen timeframe, with a mark on each metric that tells
 * whether it could be worked out. The route checks the timeframe and hands its span to recordOf,
 * which gathers the calls and results and shapes them. A lever sets a condition for the sandbox
 * that shows up in the freshness part of the answers.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { tagLabel } from '../../../world/markets/catalogue/tags.ts';
import { calibrationOf, callsOver, PERIODS, resultsOver } from '../../../world/social/callRecords.ts';
import { profitOf } from '../../../world/traders/holdings.ts';
import { categoriesOf, needRecord, rounded } from '../../../world/traders/records.ts';
import { done, routeOf, socialRoutes } from '../socialRoutes.ts';

const TIMEFRAMES = {
  '1D': PERIODS.DAY,
  '7D': PERIODS.WEEK,
  '30D': PERIODS.MONTH,
  ALL: PERIODS.ALL,
} as const;
const STATES = ['usual', 'partial', 'stale'] as const;
/**
 * Usual sets neither of the two freshness flags. The condition holds for all wallets of the
 * sandbox.
 */
const condition = defineState(() => ({ current: 'usual' as (typeof STATES)[number] }));

/** What a wallet has done on the venue, for everybody to see. */
export function publicRecords(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.polymarketRecord(':wallet')), (c) => {
      const timeframe = c.req.query('timeframe') ?? 'ALL';
      // Checked before the wallet is looked up, so an unknown timeframe is refused whatever the
      // wallet is.
      if (!Object.hasOwn(TIMEFRAMES, timeframe)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'This timeframe is not offered.');
      }
      return done(
        c,
        recordOf(sandbox, c.req.param('wallet') ?? '', TIMEFRAMES[timeframe as keyof typeof TIMEFRAMES]),
      );
    });
  });
  addLever(sandbox, {
    path: '/public-records',
    name: 'Let public records be incomplete or old',
    about: 'From now on every public record says so.',
    fields: { state: field.oneOf('Records', STATES) },
    run({ state }) {
      // Only the flags in the answer change with this. The figures are worked out as before.
      condition(sandbox).current = state;
      return { message: `Public records are ${state}.` };
    },
  });
}

function recordOf(sandbox: Sandbox, wallet: string, span: number) {
  const record = needRecord(sandbox, wallet, undefined);
  const { trader, at, open, closed, lastTradeAt } = record;
  const calls = callsOver(record, span);
  const profits = calls.map(profitOf);
  const { pnl, vol } = resultsOver(record, span);
  // Goes along with hit rate and calibration, so a reader can tell 100 percent of one call from
  // 100 percent of fifty.
  const sample = { observed: calls.length };
  // Counts all holdings and not just those in the span. A wallet that was quiet during the
  // timeframe therefore still gets figures for profit and volume, and only one without any
  // holdings has them marked unavailable.
  const hasTraded = open.length + closed.length > 0;
  // Sums the profit per category and takes the highest. That may be a loss: of -5 and -20 the
  // category with -5 wins. Without calls to group there is no first element, and the metric
  // becomes unavailable.
  const best = categoriesOf(calls)
    .map(({ category, holdings }) => ({
      category,
      profit: holdings.reduce((sum, one) => sum + profitOf(one), 0),
    }))
    .sort((one, other) => other.profit - one.profit)[0];
  // Null and undefined both mean unavailable and are sent as null. A value of 0 is a real result
  // and stays available.
  const metric = (key: string, label: string, unit: string, value: number | string | null | undefined) => ({
    key,
    label,
    unit,
    value: value ?? null,
    availability: value === null || value === undefined ? 'unavailable' : 'available',
  });
  // Without calls the hit rate passed in is 0/0, which is NaN. The check on the number of calls
  // replaces it by null before it can reach the answer; three wins in four calls arrive as 75.
  const rate = (value: number) => (calls.length > 0 ? rounded(value, 1) : null);
  const { current } = condition(sandbox);
  // The largest win is only taken when some profit is above zero. Otherwise Math.max would give
  // the smallest loss, or -Infinity for an empty list.
  return {
    identity: {
      walletAddress: trader.wallet,
      label: trader.displayName ?? trader.pseudonym,
    },
    metrics: {
      resolvedCalls: metric('resolvedCalls', 'Resolved calls', 'count', calls.length),
      hitRate: {
        ...metric(
          'hitRate',
          'Hit rate',
          'percent',
          rate((profits.filter((profit) => profit > 0).length / calls.length) * 100),
        ),
        sample,
      },
      calibration: { ...metric('calibration', 'Calibration', 'percent', rate(calibrationOf(calls))), sample },
      publicNetPnl: metric('publicNetPnl', 'Net P&L', 'usd', hasTraded ? rounded(pnl) : null),
      publicVolume: metric('publicVolume', 'Trading volume', 'usd', hasTraded ? rounded(vol) : null),
      bestCategory: metric('bestCategory', 'Best category', 'text', best && tagLabel(best.category)),
      largestResolvedWin: metric(
        'largestResolvedWin',
        'Largest resolved win',
        'usd',
        profits.some((profit) => profit > 0) ? rounded(Math.max(...profits)) : null,
      ),
      lastActive: metric(
        'lastActive',
        'Last active',
        'datetime',
        lastTradeAt === null ? null : new Date(lastTradeAt).toISOString(),
      ),
    },
    freshness: {
      observedAt: new Date(at).toISOString(),
      partial: current === 'partial',
      stale: current === 'stale',
    },
  };
}
