/*
 * Keeps people's interests and what they did with their feed, and ranks active events for each
 * request. Saved interests come from the preferences routes; the feed reads them through
 * interestsOf, adds the topics of the person's positions, and has reasonsFor tell why an event
 * fits. Those reasons decide both the order and whether the feed counts as personal. A guest gets
 * a feed too, while preferences and engagement need a signed-in caller.
 */
import type { Context } from 'hono';
import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import type { PredictionPreferences } from '../../../../src/core/predictions/trading/feed.ts';
import { backend, bodyOf, digest, type Json, notFound, Refusal, textsOf } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { isSaidOtherwise } from '../../../world/forms.ts';
import type { WorldEvent } from '../../../world/markets/catalogue/worldModel.ts';
import { listedEvents, matchesTag } from '../../../world/markets/eventLists.ts';
import { eventStatus, toUnifiedEvent } from '../../../world/markets/unified.ts';
import { firstSteps } from '../../../world/people/firstSteps.ts';
import { callerOf, requireCaller } from '../../../world/people/people.ts';
import { positionsOf } from '../../../world/venue/venueAccount.ts';

type Interests = Pick<PredictionPreferences, 'categorySlugs' | 'subtopicSlugs' | 'excludedTopicSlugs'>;

const preferences = defineState(() => new Map<string, PredictionPreferences>());

/** What people did with the events of their feed, by person. */
export const engagement = defineState(() => new Map<string, Json[]>());

const NO_PREFERENCES: PredictionPreferences = {
  revision: 0,
  onboardingStatus: 'pending',
  categorySlugs: [],
  subtopicSlugs: [],
  excludedTopicSlugs: [],
};

const interestsIn = (record: Json): Interests => ({
  categorySlugs: textsOf(record.categorySlugs),
  subtopicSlugs: textsOf(record.subtopicSlugs),
  excludedTopicSlugs: textsOf(record.excludedTopicSlugs),
});

/** Why an event is shown to somebody; the personal reasons come first. */
function reasonsFor(event: WorldEvent, interests: Interests, traded: ReadonlySet<string>): string[] {
  const reasons: string[] = [];
  if (interests.subtopicSlugs.some((slug) => matchesTag(event, slug))) reasons.push('preferred_subtopic');
  if (interests.categorySlugs.some((slug) => matchesTag(event, slug))) reasons.push('preferred_category');
  // Only the first tag of an event counts here. The check that it exists keeps an event without
  // tags from matching the empty text that the feed puts in for a position whose event has none.
  if (event.tags[0] && traded.has(event.tags[0])) reasons.push('based_on_activity');
  // The reason trending stands alone or not at all; the sorting and the feed's state rely on
  // finding it in first place.
  return reasons.length > 0 ? reasons : ['trending'];
}

/** People's interests, and the feed that is ranked for them. */
export function forYou(sandbox: Sandbox): void {
  const interestsOf = (c: Context, body: Json): { personId: string | undefined; interests: Interests } => {
    const personId = callerOf(sandbox, c)?.id;
    const explicit = (body.explicitPreferences ?? {}) as Json;
    // Saved interests win as a whole and are not merged with those in the body, which serve guests
    // and people who have saved nothing.
    const saved = personId ? preferences(sandbox).get(personId) : undefined;
    return { personId, interests: saved ?? interestsIn(explicit) };
  };

  backend(sandbox, (routes) => {
    const path = `/v1${predictionsPaths.preferences}`;
    // What somebody without saved interests is told: pending while the first steps are due,
    // otherwise skipped. Nothing is stored, and the revision stays 0.
    const unsaved = (): PredictionPreferences =>
      firstSteps(sandbox).areDue ? NO_PREFERENCES : { ...NO_PREFERENCES, onboardingStatus: 'skipped' };
    routes.get(path, (c) => {
      const { id, email } = requireCaller(sandbox, c);
      const saved = preferences(sandbox).get(id);
      // For some people nothing saved is said with a 404 instead of the default record.
      if (!saved && firstSteps(sandbox).areDue && isSaidOtherwise(email, 'interests'))
        throw notFound('Your interests');
      return c.json(saved ?? unsaved());
    });
    routes.put(path, async (c) => {
      const { id } = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // Guards against two writers overwriting each other. The first save must expect 0 and stores
      // 1; a second one that still expects 0 gets a 409 with the present revision 1. The
      // comparison is strict, so the text "0" does not pass for the number.
      const revision = preferences(sandbox).get(id)?.revision ?? 0;
      if (body.expectedRevision !== revision) {
        const code = 'PREDICTION_PREFERENCES_REVISION_CONFLICT';
        throw new Refusal(409, code, 'Your interests were changed elsewhere.', { revision });
      }
      const saved = {
        revision: revision + 1,
        onboardingStatus: String(body.onboardingStatus ?? 'completed'),
        ...interestsIn(body),
      };
      preferences(sandbox).set(id, saved);
      return c.json(saved);
    });

    routes.post(`/v1${predictionsPaths.forYou}`, async (c) => {
      const body = await bodyOf(c);
      const { personId, interests } = interestsOf(c, body);
      const held = personId ? positionsOf(sandbox, personId) : [];
      const traded = new Set(held.map(({ place }) => place.market.event.tags[0] ?? ''));
      // Excluded topics are removed before the reasons are worked out, so they win over any
      // interest that also matches. More personal reasons rank higher, and volume only decides
      // between equals: two reasons with a volume of 10 come before one reason with 900. The
      // reason trending counts as 0, though its list has one entry.
      const ranked = listedEvents(sandbox, ['polymarket'])
        .filter((event) => eventStatus(sandbox, event) === 'active')
        .filter((event) => !interests.excludedTopicSlugs.some((slug) => matchesTag(event, slug)))
        .map((event) => ({ event, reasonCodes: reasonsFor(event, interests, traded) }))
        .sort((one, other) => {
          const personal = ({ reasonCodes }: typeof one) =>
            reasonCodes[0] === 'trending' ? 0 : reasonCodes.length;
          return personal(other) - personal(one) || other.event.volume24h - one.event.volume24h;
        });
      // A client that sends its session id back gets the same tracking token for the same event,
      // as the token is a digest of the two.
      const feedSessionId =
        typeof body.feedSessionId === 'string'
          ? body.feedSessionId
          : `feed-${digest('feed', personId ?? 'guest', sandbox.now()).slice(0, 20)}`;
      // The cursor is a position in a ranking that is made anew each time, so events can shift
      // between two pages. A cursor that is no number starts from the top.
      const from = Number(body.cursor ?? 0) || 0;
      // A limit that is missing, 0 or no number becomes 12; -5 becomes 1 and 200 becomes 50.
      const until = from + Math.min(Math.max(Number(body.limit) || 12, 1), 50);
      const view = { origin: new URL(c.req.url).origin, includeCombos: body.includeCombos === true };
      // Looks at the whole ranking, so the state does not change from page to page.
      const isPersonal = ranked.some(({ reasonCodes }) => reasonCodes[0] !== 'trending');
      // Ranks run on across pages: with cursor 12 the first item has rank 13.
      return c.json({
        items: ranked.slice(from, until).map(({ event, reasonCodes }, index) => ({
          event: toUnifiedEvent(sandbox, event, view),
          trackingToken: digest(feedSessionId, event.id).slice(0, 32),
          rank: from + index + 1,
          reasonCodes,
        })),
        nextCursor: until < ranked.length ? String(until) : null,
        hasMore: until < ranked.length,
        stale: false,
        state: isPersonal ? 'personalized' : 'cold_start',
        feedSessionId,
        rankingVersion: 'ranking-3',
        profileRevision: personId ? (preferences(sandbox).get(personId)?.revision ?? 0) : 0,
      });
    });

    routes.post(`/v1${predictionsPaths.engagement}`, async (c) => {
      const { id, email } = requireCaller(sandbox, c);
      const { events } = await bodyOf(c);
      if (!Array.isArray(events) || events.length === 0 || events.length > 25) {
        throw new Refusal(400, 'INVALID_REQUEST', 'A batch has 1 to 25 events.');
      }
      const before = engagement(sandbox).get(id) ?? [];
      const known = new Set(before.map(({ clientEventId }) => clientEventId));
      // Events kept from an earlier batch are recognised by their clientEventId, so sending a
      // batch again stores nothing new and is accepted with a count of 0.
      const fresh = (events as Json[]).filter(({ clientEventId }) => !known.has(clientEventId));
      engagement(sandbox).set(id, [...before, ...fresh]);
      // Checked after the events are stored: the answer differs, the outcome does not.
      if (isSaidOtherwise(email, 'engagement')) return c.body(null, 204);
      return c.json({ accepted: fresh.length });
    });
  });
}
