/*
 * Serves the up-or-down rounds of each coin and adds a lever that ends a running one. The list
 * routes ask for rounds by their distance from the current one, negative for the past and positive
 * for the future, and turn them into records with recordOf. The routes by slug go through
 * needRound, which throws when there is no such round. Nothing is stored here: rounds and verdicts
 * are asked of the sandbox at each request.
 */
import { backend, notFound, numberOf, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { bookSides } from '../../world/markets/marketViews.ts';
import { roundPrice } from '../../world/markets/roundPrice.ts';
import {
  coinOf,
  endRound,
  findRound,
  type Round,
  roundAt,
  roundRecord,
  roundVerdict,
  seriesSlug,
  sourceOf,
} from '../../world/markets/roundRecords.ts';
import { ROUND_ASSETS, ROUND_LENGTHS, type RoundLength } from '../../world/markets/rounds.ts';
import { resolutionOf } from '../../world/markets/world.ts';

const LENGTHS = Object.keys(ROUND_LENGTHS) as RoundLength[];
/** How the fields of the live list end: "current5m", "nextDaily". */
const fieldEnd = (length: RoundLength) => (length === 'daily' ? 'Daily' : length);

const PAST_ROUNDS = 5;
const UPCOMING_ROUNDS = 3;

/** The short rounds of each coin, their past and the prices that decide them. */
export function upOrDown(sandbox: Sandbox): void {
  // Without an asset all are kept. Case doesn't matter, and an unknown name gives an empty list,
  // not an error.
  const wantedAssets = (asked: string | undefined) =>
    ROUND_ASSETS.filter((asset) => !asked || asset === asked.toUpperCase());
  const clock = () => ({ timestamp: new Date(sandbox.now()).toISOString(), serverTimeMs: sandbox.now() });

  // A missing round becomes null, so it keeps its place in a list of past or upcoming rounds. In
  // the order books outcome 0 is up and outcome 1 is down.
  function recordOf(round: Round | undefined, url: string, includeOrderbook = false) {
    if (!round) return null;
    return {
      ...roundRecord(sandbox, round, new URL(url).origin),
      ...(includeOrderbook && {
        orderbook: { up: bookSides(sandbox, round.market, 0), down: bookSides(sandbox, round.market, 1) },
      }),
    };
  }

  function needRound(slug: string): Round {
    const round = findRound(sandbox, slug);
    if (!round) throw notFound('This round');
    return round;
  }

  backend(sandbox, (routes) => {
    routes.get('/up-or-down/live', (c) => {
      const data = wantedAssets(c.req.query('asset')).map((asset) => {
        const at = (length: RoundLength, away: number) =>
          recordOf(roundAt(sandbox, asset, length, away), c.req.url);
        // Each length gives two pairs, at distances 0 and 1, which end up flat beside the coin's
        // own fields.
        const series = LENGTHS.flatMap((length) => [
          [`current${fieldEnd(length)}`, at(length, 0)],
          [`next${fieldEnd(length)}`, at(length, 1)],
        ]);
        return { ...coinOf(new URL(c.req.url).origin, asset), ...Object.fromEntries(series) };
      });
      return c.json({ data, ...clock() });
    });

    routes.get('/up-or-down/markets', (c) => {
      const { asset: wanted, timeframe, includeOrderbook } = c.req.query();
      const data = wantedAssets(wanted).map((asset) => {
        const at = (length: RoundLength, away: number) =>
          recordOf(roundAt(sandbox, asset, length, away), c.req.url, includeOrderbook === 'true');
        // The past runs from -5 to -1, oldest first, and the upcoming rounds from 1 to 3. A
        // timeframe that matches no length leaves the object empty.
        const timeframes = LENGTHS.filter((length) => !timeframe || timeframe === length).map((length) => [
          length,
          {
            seriesSlug: seriesSlug(asset, length),
            current: at(length, 0),
            upcoming: Array.from({ length: UPCOMING_ROUNDS }, (_, index) => at(length, index + 1)),
            past: Array.from({ length: PAST_ROUNDS }, (_, index) => at(length, index - PAST_ROUNDS)),
          },
        ]);
        return {
          ...coinOf(new URL(c.req.url).origin, asset),
          timeframes: Object.fromEntries(timeframes),
        };
      });
      return c.json({ data, ...clock() });
    });

    routes.get('/up-or-down/assets', (c) =>
      c.json({ data: ROUND_ASSETS.map((asset) => coinOf(new URL(c.req.url).origin, asset)) }),
    );

    routes.get('/up-or-down/markets/:slug', (c) =>
      c.json({ market: recordOf(needRound(c.req.param('slug')), c.req.url, true), ...clock() }),
    );

    routes.get('/up-or-down/markets/:slug/underlying-history', (c) => {
      const round = needRound(c.req.param('slug'));
      const { event, odds } = round;
      const verdict = roundVerdict(sandbox, round);
      // The history stops at the present while the round runs, and at its end afterwards. Before
      // the round begins the start wins, so the loop adds nothing and one point remains.
      const end = Math.max(Math.min(sandbox.now(), event.endsAt), event.startsAt);
      // At least 2, because the step divides by count - 1.
      const count = Math.max(numberOf(c, 'maxPoints', 400, 2000), 2);
      // A step is never shorter than a second, so a young round has fewer points than asked: 60
      // seconds in, with a count of 400, 60,000 / 399 is about 150 ms, which becomes 1000 and
      // gives 60 points and the end.
      const step = Math.max((end - event.startsAt) / (count - 1), 1000);
      const points: { timestampMs: number; price: number }[] = [];
      for (let at = event.startsAt; at < end; at += step) {
        points.push({ timestampMs: Math.round(at), price: roundPrice(odds, at) });
      }
      // The verdict's final price goes before the computed one, so that the last point agrees with
      // the resolution sent beside it.
      points.push({ timestampMs: end, price: verdict?.finalPrice ?? roundPrice(odds, end) });
      return c.json({
        startTimeMs: event.startsAt,
        endTimeMs: event.endsAt,
        targetPrice: roundPrice(odds, event.startsAt),
        points,
        resolverFeed: sourceOf(round).resolverFeed,
        ...(verdict && { resolution: verdict }),
      });
    });
  });
  // Where a series has no current round, the empty array makes flatMap drop it.
  const runningRounds = () =>
    ROUND_ASSETS.flatMap((asset) => LENGTHS.flatMap((length) => roundAt(sandbox, asset, length) ?? []));
  addLever(sandbox, {
    path: '/rounds/end',
    name: 'End a round',
    about:
      'Decides an up-or-down round now, and the next one of its series begins. Only a daily round can be split.',
    fields: {
      round: field.text('Round', {
        options: () => runningRounds().map(({ slug, event }) => ({ value: slug, label: event.title })),
      }),
      outcome: field.oneOf('Outcome', ['UP', 'DOWN', 'SPLIT']),
    },
    run({ round: slug, outcome }) {
      const round = runningRounds().find((running) => running.slug === slug);
      // Past, upcoming and unknown slugs are not among the running rounds. The resolution is
      // checked too, so that a round that was decided is not decided again.
      if (!round || resolutionOf(sandbox, round.market)) {
        throw new Refusal(409, 'NOT_RUNNING', 'This round is not running.');
      }
      // This comes before endRound, so a refused split changes nothing.
      if (outcome === 'SPLIT' && round.length !== 'daily') {
        throw new Refusal(400, 'NO_SPLIT', 'In this round, the same price again is up.');
      }
      const next = endRound(sandbox, round, outcome);
      return { message: `"${round.event.title}" ended: ${outcome}.`, data: { next: next?.slug } };
    },
  });
}
