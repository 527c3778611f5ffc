/*
 * Works out a line of 61 profit figures for a chosen range, computing each afresh from trades. The
 * route settles due redemptions, gathers the caller's trades once with tradedIn, then has
 * standingOf reduce that gathering to profit, spent and held dollars at one moment after another.
 * Each point subtracts the standing at the start of the range, so the line begins at zero whatever
 * was earned earlier. Worth at a moment comes from priceAt, which prefers a verdict to a quote.
 */
import { backend, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { accountOfPerson } from '../../../world/hyperliquid/accounts.ts';
import { toMicro, valueAt } from '../../../world/hyperliquid/amounts.ts';
import { catchUp } from '../../../world/hyperliquid/orders.ts';
import { DAY } from '../../../world/markets/catalogue/worldModel.ts';
import { payoutOf, tradingQuote } from '../../../world/markets/quotes.ts';
import { quoteOf, resolutionOf, type TokenPlace } from '../../../world/markets/world.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { balanceOfCombo, combosOf } from '../../../world/venue/heldCombos.ts';
import { linkedAccountsOf, needLinkedAccount } from '../../../world/venue/linkedAccounts.ts';
import { payDueRedemptions } from '../../../world/venue/redemptions.ts';
import { positionsOf, venueAccountOf } from '../../../world/venue/venueAccount.ts';

/**
 * ALL is present but undefined: it passes the check for known ranges and then falls through to a
 * span counted from the first trade.
 */
const SPANS = { '1D': DAY, '1W': 7 * DAY, '1M': 30 * DAY, '3M': 90 * DAY, ALL: undefined } as const;
const STEPS = 60;

/** How somebody's profit moved over a period, worked out from what they traded. */
export function pnlHistory(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v1/predictions/portfolio/pnl-history', (c) => {
      const { id } = requireCaller(sandbox, c);
      const { range = '', account = '' } = c.req.query();
      if (!Object.hasOwn(SPANS, range)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'range must be 1D, 1W, 1M, 3M or ALL.');
      }
      payDueRedemptions(sandbox);
      const traded = tradedIn(sandbox, id, account);
      const now = sandbox.now();
      // Somebody who has never traded has a still line.
      const started = Math.min(now - DAY, ...traded.times);
      // The extra millisecond puts the start just before the first trade: with a first trade at T,
      // now - span is T - 1, so that trade falls inside the range.
      const span = SPANS[range as keyof typeof SPANS] ?? now - started + 1;
      const before = standingOf(sandbox, traded, now - span);
      const end = standingOf(sandbox, traded, now);
      const profit = end.profit - before.profit;
      // What was at stake is the cost of holdings at the start plus what was paid since. With 40
      // held, 60 paid and a profit of 10, the percent is 10.00; with nothing at stake it is null.
      const staked = before.held + end.spent - before.spent;
      return c.json({
        range,
        profit: profit.toFixed(6),
        percent: staked > 0 ? ((profit / staked) * 100).toFixed(2) : null,
        points: Array.from({ length: STEPS + 1 }, (_, step) => {
          // Step 0 is the start and step 60 is exactly now. For 1D the points lie 24 minutes
          // apart.
          const at = now - (span * (STEPS - step)) / STEPS;
          const pnl = standingOf(sandbox, traded, at).profit - before.profit;
          return { t: Math.floor(at / 1000), pnl: pnl.toFixed(6) };
        }),
        coverage: { hip4: 'realized_only' },
      });
    });
  });
}

/** What was traded in the accounts that the request names: "all", "nuvra" or a linked account's id. */
function tradedIn(sandbox: Sandbox, personId: string, account: string) {
  const isManaged = account === 'all' || account === 'nuvra';
  const linked =
    account === 'all'
      ? linkedAccountsOf(sandbox, personId)
      : isManaged
        ? []
        : [needLinkedAccount(sandbox, personId, account)];
  const holders = [...(isManaged ? [personId] : []), ...linked.map(({ holder }) => holder)];
  const combos = holders.flatMap((holder) => combosOf(sandbox, holder));
  // Exchange fills belong to the managed account alone, so asking for a linked account leaves them
  // out.
  const exchange = isManaged ? catchUp(sandbox, accountOfPerson(sandbox, personId)).fills : [];
  const outcomes = exchange.filter(({ market }) => market.kind === 'outcome');
  const events = [
    ...holders.flatMap((holder) => venueAccountOf(sandbox, holder).fills),
    ...combos.flatMap(({ entries }) => entries),
    ...outcomes,
  ];
  return { holders, combos, outcomes, times: events.map(({ at }) => at) };
}

/** In dollars. */
interface Standing {
  profit: number;
  /** Paid for everything up to then, and for what was still held. */
  spent: number;
  held: number;
}

/**
 * Brings positions, combos and exchange sales to one shape and adds them up. Ten shares that cost
 * 4 and are priced at 0.55 add 1.50 to realized profit.
 */
function standingOf(
  sandbox: Sandbox,
  { holders, combos, outcomes }: ReturnType<typeof tradedIn>,
  at: number,
): Standing {
  const parts: Standing[] = [
    ...holders
      .flatMap((holder) => positionsOf(sandbox, holder, at))
      .map(({ place, shares, cost, spent, realized }) => ({
        profit: realized + (shares > 0 ? shares * priceAt(sandbox, place, at) - cost : 0),
        spent,
        held: cost,
      })),
    ...combos.map(({ legs, entries }) => {
      // Dropping later entries rewinds the combo to that moment; an entry made exactly then still
      // counts.
      const known = entries.filter((entry) => entry.at <= at);
      const { shares, cost } = balanceOfCombo({ entries: known });
      const sumOf = (kind: string) =>
        known.reduce((sum, entry) => sum + (entry.kind === kind ? inDollars(entry.dollars) : 0), 0);
      // A combo is worth its shares times the product of its legs' prices: 20 shares on legs at
      // 0.5 and 0.4 make 4 dollars. One leg at 0 makes it worthless.
      const worth = legs.reduce((chance, leg) => chance * priceAt(sandbox, leg, at), inDollars(shares));
      const spent = sumOf('BUY');
      return { profit: sumOf('SELL') + sumOf('REDEEM') + worth - spent, spent, held: inDollars(cost) };
    }),
    // Of the exchange's outcomes only what is over counts.
    ...outcomes
      .filter((fill) => fill.at <= at && !fill.isBuy)
      .map(({ price, size, closedPnl }) => ({
        profit: inDollars(toMicro(closedPnl)),
        spent: inDollars(toMicro(valueAt(price, size) - closedPnl)),
        held: 0,
      })),
  ];
  const total = (name: keyof Standing) => parts.reduce((sum, part) => sum + part[name], 0);
  return { profit: total('profit'), spent: total('spent'), held: total('held') };
}

/**
 * Micro units are millionths, so 2_500_000n becomes 2.5.
 */
const inDollars = (micro: bigint) => Number(micro) / 1e6;

/** What a share was worth. */
function priceAt(sandbox: Sandbox, { market, outcome }: TokenPlace, at: number): number {
  const resolution = resolutionOf(sandbox, market);
  // A verdict counts from its own time on, so earlier points keep their market price.
  if (resolution && resolution.at <= at) return payoutOf(resolution, outcome);
  // The present uses the live quote. Past moments are capped at the event's end, so the wait for a
  // verdict is priced as at the end.
  const { price } =
    at >= sandbox.now() ? quoteOf(sandbox, market) : tradingQuote(market, Math.min(at, market.event.endsAt));
  return outcome === 0 ? price : 1 - price;
}
