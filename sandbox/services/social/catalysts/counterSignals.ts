/*
 * Accepts sources that speak against a catalyst and reports how well a catalyst is covered. A
 * catalyst has no record here: its id is the market id and a day number, which isKnownCatalyst
 * takes apart again to check. The POST route checks the catalyst, then the source, then
 * duplicates, and stores a pending signal in the sandbox's list. A lever later turns a person's
 * signals to approved, which coverageOf counts and contributions.ts reads through
 * counterSignalsBy.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { bodyOf, type Json, notFound, Refusal, stableId } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { DAY, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { findMarket } from '../../../world/markets/world.ts';
import { chanceAt, hashText } from '../../../world/noise.ts';
import { personByEmail, requireCaller } from '../../../world/people/people.ts';
import { done, routeOf, socialRoutes } from '../socialRoutes.ts';

interface CounterSignal {
  id: string;
  personId: string;
  catalystId: string;
  sourceUrl: string;
  status: 'pending' | 'approved';
}

const counterSignals = defineState((): CounterSignal[] => []);

/**
 * The array is new but the signals in it are the stored ones, so the approve lever can change them
 * through it.
 */
export const counterSignalsBy = (sandbox: Sandbox, personId: string): CounterSignal[] =>
  counterSignals(sandbox).filter((signal) => signal.personId === personId);

const today = (sandbox: Sandbox) => Math.floor(sandbox.now() / DAY);

/** Names the market and the day that a catalyst tells of. */
export const catalystId = (sandbox: Sandbox, market: WorldMarket) => `${market.id}:${today(sandbox)}`;

/** A catalyst can be answered for as long as somebody may still see it. */
function isKnownCatalyst(sandbox: Sandbox, id: string): boolean {
  // An id of another shape leaves day undefined, so age becomes NaN and both comparisons below
  // fail.
  const [, marketId = '', day] = /^(\d+):(\d+)$/.exec(id) ?? [];
  // Today and the two days before pass: on day 100 those are 98, 99 and 100, while 101 gives age
  // -1 and fails.
  const age = today(sandbox) - Number(day);
  return findMarket(sandbox, marketId)?.id === marketId && age >= 0 && age <= 2;
}

/** How well sources that speak against a catalyst cover it; the crowd has found some, too. */
export function coverageOf(sandbox: Sandbox, id: string) {
  const own = counterSignals(sandbox).filter((signal) => signal.catalystId === id);
  // A chance of 0.7 gives floor(2.1) = 2 from the crowd; one approved source makes it 3.
  const count =
    Math.floor(3 * chanceAt(hashText(id), 1)) + own.filter(({ status }) => status === 'approved').length;
  // When count is 0 none of the submitted sources is approved, so whatever is in own must still be
  // pending.
  return { status: count > 0 ? 'available' : own.length > 0 ? 'pending' : 'none', count };
}

/**
 * Matches whole words in either case, so "certain" is refused but "uncertain" passes.
 */
const TOO_SURE = /\b(proves?|guarantee[sd]?|certain(ly)?|will\s+resolve)\b/i;
const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

function readSource(sandbox: Sandbox, body: Json): string {
  const { sourceUrl, sourcePublishedAt, sourceFact, relevance } = body;
  const url = URL.parse(String(sourceUrl));
  // URL.parse gives null for unreadable text; the protocol test then already refuses, so url is
  // not null in the tests after it.
  if (url?.protocol !== 'https:' || url.username || url.password) throw invalid('The source must be public.');
  const published = /^\d{4}-\d\d-\d\dT00:00:00\.000Z$/.test(String(sourcePublishedAt))
    ? Date.parse(String(sourcePublishedAt))
    : Number.NaN;
  // The negated comparison also refuses NaN, which a test for published > now would let through.
  // It covers a wrong format, an impossible month and a future day alike.
  if (!(published <= sandbox.now())) throw invalid('The source has no date.');
  for (const text of [sourceFact, relevance]) {
    if (typeof text !== 'string' || text.length < 20 || text.length > 280 || TOO_SURE.test(text)) {
      throw invalid('Say what the source states, in 20 to 280 characters and without promises.');
    }
  }
  // The normalised form is what gets stored and compared, so a host in other letter case still
  // counts as the same source.
  return url.href;
}

/** Sources that people submit against a catalyst. Somebody reviews them later. */
export function counterSignalReviews(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.post(routeOf(socialPaths.counterSignals), async (c) => {
      const { id: personId } = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const id = String(body.catalystId);
      if (!isKnownCatalyst(sandbox, id)) throw notFound('This catalyst');
      const sourceUrl = readSource(sandbox, body);
      // From here to the push nothing is awaited, so no second request can slip in between the
      // duplicate check and the store.
      const own = counterSignalsBy(sandbox, personId);
      if (own.some((signal) => signal.catalystId === id && signal.sourceUrl === sourceUrl)) {
        throw new Refusal(409, 'ALREADY_SUBMITTED', 'You have submitted this source before.');
      }
      // Signals are not removed, so the person's count so far gives each new one a different input
      // for its id.
      const signal: CounterSignal = {
        id: stableId('counter-signal', personId, own.length),
        personId,
        catalystId: id,
        sourceUrl,
        status: 'pending',
      };
      counterSignals(sandbox).push(signal);
      return done(c, { id: signal.id, status: signal.status });
    });
  });

  addLever(sandbox, {
    path: '/counter-signals/approve',
    name: 'Approve counter-signals',
    about: 'Reviews all sources that somebody has submitted, and finds them good.',
    fields: { email: field.email('Person') },
    run({ email }) {
      const own = counterSignalsBy(sandbox, personByEmail(sandbox, email).person.id);
      for (const signal of own) signal.status = 'approved';
      return { message: `${own.length} sources are approved.` };
    },
  });
}
