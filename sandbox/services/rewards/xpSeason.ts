/*
 * Serves the season's standing, missions, XP events and check-ins under `/xp`, and adds two levers
 * that move the check-in day or set a streak. State lives in the check-in, mission and ledger
 * modules; the handlers here combine it into the shapes that the app reads. Missions pass through
 * `campaignOf`, which also builds the personal community link. Following that link reaches the
 * redirect below, which records the visit by the word in its path.
 */
import { backend, bodyOf, type Json, numberOf } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { callerOf, type Person, personByEmail, requireCaller } from '../../world/people/people.ts';
import { xpLogsOf } from '../../world/people/xpLedger.ts';
import { beginNextDay, checkIn, checkInsOf, giveStreak } from '../../world/season/checkIns.ts';
import {
  MISSIONS,
  type Mission,
  progressOf,
  recordVisit,
  submitReview,
  visitWordOf,
} from '../../world/season/missions.ts';
import { allocationOf, SEASON, standingOf } from '../../world/season/season.ts';

/** The season of XP: who stands where, what there is to do, and the daily check-in. */
export function xpSeason(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/season/next-day',
    name: 'Begin the next day',
    about: 'For check-ins it is the next UTC day; everything else keeps its time.',
    fields: {},
    run() {
      beginNextDay(sandbox);
      return { message: 'Everybody can check in again.' };
    },
  });
  addLever(sandbox, {
    path: '/season/streaks',
    name: 'Give a streak',
    about: 'Somebody has checked in on so many days in a row, up to yesterday; 0 for somebody who never has.',
    fields: { email: field.email('Person'), days: field.number('Days', { example: '6' }) },
    run({ email, days }) {
      // Whole days, and not below zero: 6.9 becomes 6 and -3 becomes 0.
      giveStreak(sandbox, personByEmail(sandbox, email).person.id, Math.max(0, Math.floor(days)));
      return { message: `${email} can check in today.` };
    },
  });

  // The way to the community, by which its visitors are known.
  sandbox.app.get('/season/community/:word?', (c) => {
    // The word is the last part of the link that `campaignOf` builds from `visitWordOf`. The visit
    // is recorded before the redirect, because afterwards the browser is on another page.
    recordVisit(sandbox, c.req.param('word') ?? '');
    return c.redirect('/community/discord');
  });

  backend(sandbox, (routes) => {
    routes.get('/xp/season', (c) => c.json({ success: true, data: SEASON }));
    routes.get('/xp/campaigns', (c) => {
      // The list is open to callers who are not signed in, hence `callerOf` and not
      // `requireCaller`; `campaignOf` then treats each mission as available.
      const person = callerOf(sandbox, c);
      const { origin } = new URL(c.req.url);
      const campaigns = MISSIONS.map((mission) => campaignOf(sandbox, mission, person, origin));
      return c.json({ success: true, data: { campaigns } });
    });
    routes.get('/xp/me', (c) => {
      const { id } = requireCaller(sandbox, c);
      const { isClaimed, streak, lastAt, lastDayKey } = checkInsOf(sandbox, id);
      // `lastEventAt` takes the first log entry for the latest, so it depends on `xpLogsOf`
      // putting the newest first. It is null for an empty log.
      const data = {
        ...standingOf(sandbox, id),
        lastEventAt: xpLogsOf(sandbox, id)[0]?.createdAt ?? null,
        dailyCheckIn: {
          claimedToday: isClaimed,
          currentStreak: streak,
          lastClaimedAt: lastAt === null ? null : new Date(lastAt).toISOString(),
          lastClaimedDayKey: lastDayKey,
        },
        airdropAllocation: allocationOf(sandbox, id),
      };
      return c.json({ success: true, data: withGaps(data, id, { airdropAllocation: undefined }) });
    });
    routes.get('/xp/events', (c) => {
      const logs = xpLogsOf(sandbox, requireCaller(sandbox, c).id);
      const items = logs.slice(0, numberOf(c, 'limit', 20)).map((log) =>
        withGaps(
          {
            id: log.id,
            actionType: log.action,
            reason: log.reason,
            amountXp: log.xp,
            occurredAt: log.createdAt,
          },
          log.id,
          { reason: undefined },
        ),
      );
      // The cursor is the id of the last item when the limit has cut something off: 25 logs with
      // the default limit of 20 give the id of the twentieth. When all the logs fit, it is null.
      const nextCursor = items.length < logs.length ? items.at(-1)?.id : null;
      return c.json({ success: true, data: { items, nextCursor } });
    });
    routes.post('/xp/check-in', (c) => {
      const { id } = requireCaller(sandbox, c);
      const { awarded, xp, previous, streak } = checkIn(sandbox, id);
      // The first mission that has a `deepLink` and is still available. Progress is read after
      // `checkIn` has run, so the check-in itself already counts.
      const next = MISSIONS.find(
        ({ id: missionId, deepLink }) =>
          deepLink && progressOf(sandbox, id, missionId).status === 'available',
      );
      // A second check-in still gets the streak and the standing, but `shouldShow` is false.
      // `increased` compares the streaks: from 3 to 4 it is true, from 5 back to 1 it is false.
      // Without a next mission, the `nextMission` key is left out altogether.
      const modal = {
        shouldShow: awarded,
        title: awarded ? 'You are checked in' : 'You have checked in already',
        xpAwarded: xp,
        streak: { current: streak, previous, increased: streak > previous },
        season: standingOf(sandbox, id),
        ...(next && {
          nextMission: {
            title: next.title,
            description: next.description,
            xp: next.xp,
            deepLink: next.deepLink,
          },
        }),
      };
      return c.json({ success: true, data: { awarded, modal } });
    });
    routes.post('/xp/verifications/review', async (c) => {
      const person = requireCaller(sandbox, c);
      const { platform, metadata } = await bodyOf(c);
      // `Object()` turns missing or null metadata into an empty object, which can be destructured
      // without throwing.
      const { campaignId } = Object(metadata) as Json;
      const claim = { campaignId: String(campaignId), platform: String(platform) };
      return c.json({ success: true, data: submitReview(sandbox, person.id, claim) });
    });
  });
}

/** A mission as the app is told, in today's shape or in the one of earlier servers. */
function campaignOf(sandbox: Sandbox, mission: Mission, person: Person | undefined, origin: string): Json {
  const { id, title, description, actionType, minAmountUsd, xp, deepLink, store, isOlder } = mission;
  // Without a person there is no progress to look up, so the mission counts as available and has
  // no verification.
  const { status, verificationId } = person
    ? progressOf(sandbox, person.id, id)
    : { status: 'available' as const, verificationId: undefined };
  const isCompleted = status === 'completed';
  // A link that starts with a slash is a path on this server. It is made absolute with the origin
  // of the request and ends in the person's visit word, so `/a` becomes the origin plus `/a/` and
  // the word. Without a person nothing follows the last slash. Other links stay as they are.
  const externalUrl = mission.externalUrl?.startsWith('/')
    ? `${origin}${mission.externalUrl}/${person ? visitWordOf(sandbox, person.id) : ''}`
    : mission.externalUrl;
  // A verification reads as submitted until the mission is completed, then as approved.
  const userState = {
    completed: isCompleted,
    status,
    completedCount: isCompleted ? 1 : 0,
    ...(verificationId && { verificationId, verificationStatus: isCompleted ? 'approved' : 'submitted' }),
  };
  // A `store` decides the type before `actionType` does, and is also what makes verification
  // necessary. The link goes here only in today's shape; the older one carries it in `action`.
  const task = {
    id: `${id}-task`,
    title,
    description,
    points: xp,
    type: store ? 'review' : (actionType ?? 'link'),
    requiresVerification: store !== undefined,
    isDaily: false,
    isAction: actionType !== undefined,
    ...(!isOlder && externalUrl && { externalUrl }),
  };
  // `userState` is sent only once something has begun, so a caller who is not signed in gets none.
  const hasBegun = status !== 'available';
  const common = { id, title, description, status: 'active', task, ...(hasBegun && { userState }) };
  const limits = { minAmountUsd, maxCompletionsPerUser: 1 };
  // Both shapes hold the same mission: the older one has `action` and `reward`, today's has
  // `actionRequirement`, `rewards`, `notification` and `metadata`, with null where there is no
  // deep link or store.
  return isOlder
    ? { ...common, action: { type: actionType, ...limits, deepLink, externalUrl }, reward: { xp } }
    : {
        ...common,
        actionRequirement: { actionType, ...limits },
        rewards: withGaps({ xpPoints: xp, cashBonusUsd: 0 }, id, {
          xpPoints: undefined,
          cashBonusUsd: undefined,
        }),
        notification: deepLink ? { deepLink } : null,
        metadata: store ? { reviewPlatform: store } : null,
      };
}
