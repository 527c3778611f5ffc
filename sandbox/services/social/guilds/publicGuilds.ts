/*
 * Answers what may be asked about clans without belonging to one: the ranked directory, badges for
 * many people at once, one clan's page and its feed of trades. The lists are filtered and ordered
 * in full first and then cut by pageAfter, so a page is filled with matching items only. Each
 * handler starts with needGuildsOn, and the two that concern a single clan take it through
 * needPublicClan.
 */
import type { Hono } from 'hono';
import { guildPaths } from '../../../../src/core/backendPaths.ts';
import { bodyOf, idOf, isTexts, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { Clan } from '../../../world/social/clanModel.ts';
import { allClans, clanBadgeOf, clanProfit } from '../../../world/social/clans.ts';
import { memberByProfile, memberByUser } from '../../../world/social/members.ts';
import { momentOf, type Post } from '../../../world/social/postModel.ts';
import { postsOf, shownPost } from '../../../world/social/posts.ts';
import { done, routeOf, viewerOf } from '../socialRoutes.ts';
import { needGuildsOn, needPublicClan, periodOf } from './guildRules.ts';
import { pageAfter, shownDetail, shownGuild } from './guildViews.ts';

const PAGE_SIZE = 10;
/**
 * Counts both lists of a request together: 30 profile ids and 21 user ids make 51 and are refused.
 */
const MOST_BADGES = 50;

/** A trade that its author made in public while they belonged to the clan. */
const isClanTrade = ({ memberships }: Clan, post: Post) =>
  post.trade !== undefined &&
  post.visibility === 'public' &&
  memberships.some(
    ({ userId, joinedAt, left }) =>
      userId === post.authorId &&
      momentOf(post) >= joinedAt &&
      momentOf(post) <= (left?.at ?? Number.POSITIVE_INFINITY),
  );

/** What everybody may know of clans. */
export function publicGuilds(sandbox: Sandbox, routes: Hono): void {
  routes.get(routeOf(guildPaths.directory), (c) => {
    needGuildsOn(sandbox);
    // A clan whose profit is not known yet ranks as if it had made 0, which puts it below those
    // with a gain and above those with a loss. Clans with equal profit keep the order of allClans.
    const ranked = allClans(sandbox)
      .filter(({ status }) => status === 'active')
      .map((clan) => ({ clan, profit: clanProfit(sandbox, clan, 'all') ?? 0 }))
      .sort((one, other) => other.profit - one.profit)
      .map(({ clan }) => clan);
    // The ranking is made anew for each request, so a clan may move between pages while somebody
    // is reading on.
    const { page, nextCursor } = pageAfter(ranked, c.req.query('cursor'), PAGE_SIZE);
    const viewer = viewerOf(sandbox, c);
    return done(c, { guilds: page.map((clan) => shownGuild(sandbox, clan, viewer)), nextCursor });
  });

  routes.post(routeOf(guildPaths.badges), async (c) => {
    needGuildsOn(sandbox);
    const { profileIds, userIds } = await bodyOf(c);
    if (!isTexts(profileIds) || !isTexts(userIds) || profileIds.length + userIds.length > MOST_BADGES)
      throw new Refusal(400, 'INVALID_REQUEST', `Ask for ${MOST_BADGES} people at most.`);
    const badgeFor = (member: ReturnType<typeof memberByUser>) => member && clanBadgeOf(sandbox, member);
    // Each id asked for gets an entry, null for an unknown person or one without a badge. The
    // prefixes keep a profile id and a user id with the same text apart; an id given twice gives
    // one entry.
    return done(c, {
      badges: Object.fromEntries([
        ...profileIds.map((id) => [`profile:${id}`, badgeFor(memberByProfile(sandbox, id)) ?? null]),
        ...userIds.map((id) => [`user:${id}`, badgeFor(memberByUser(sandbox, id)) ?? null]),
      ]),
    });
  });

  routes.get(routeOf(guildPaths.publicGuild(':id')), (c) => {
    needGuildsOn(sandbox);
    const clan = needPublicClan(sandbox, idOf(c));
    // The same for everybody, members too: they have a read of their own.
    const viewer = { ...viewerOf(sandbox, c), person: undefined };
    // With no person in the viewer, the detail has no viewerRole and the members' profits are
    // marked unavailable.
    return done(c, shownDetail(sandbox, clan, viewer, periodOf(c)));
  });

  routes.get(routeOf(guildPaths.feed(':id')), (c) => {
    needGuildsOn(sandbox);
    const clan = needPublicClan(sandbox, idOf(c));
    // Past memberships count as well, so trades stay in the feed after their author leaves. For a
    // stay from moment 100 to 200, a trade at 200 is included and one at 201 is not; a stay that
    // has not ended has no upper limit.
    const trades = postsOf(sandbox).filter((post) => isClanTrade(clan, post));
    const { page, nextCursor } = pageAfter(trades, c.req.query('cursor'), PAGE_SIZE);
    const viewer = viewerOf(sandbox, c);
    return done(c, { posts: page.map((post) => shownPost(sandbox, post, viewer)), nextCursor });
  });
}
