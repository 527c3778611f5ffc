/*
 * Serves the requests that people make about the clan they belong to or own, and the founding of a
 * new one. A handler first checks that clans are switched on, then who is calling, then their
 * right to the clan, and only then changes anything; leaving and archiving skip the first check.
 * The need functions throw when a check fails, so the code after them can rely on the result.
 * Changes go to the clan functions of the world, save for a transfer, which sets the owner here.
 */
import type { Hono } from 'hono';
import { guildPaths } from '../../../../src/core/backendPaths.ts';
import { bodyOf, createRepeats, idOf, needText, notFound, Refusal } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { requireCaller } from '../../../world/people/people.ts';
import type { Clan } from '../../../world/social/clanModel.ts';
import {
  archiveClan,
  changeLook,
  clanOf,
  endMembership,
  foundClan,
  isClanMember,
} from '../../../world/social/clans.ts';
import { done, ownViewerOf, routeOf } from '../socialRoutes.ts';
import {
  needActive,
  needConsent,
  needGuildsOn,
  needOwnClan,
  needOwnedClan,
  periodOf,
  readLook,
} from './guildRules.ts';
import { pageAfter, roleIn, shownDetail, shownGuild } from './guildViews.ts';
import { invitationsFor, invitationsFrom, shownToInvitee, shownToOwner } from './invitations.ts';

const PAGE_SIZE = 10;

/**
 * Remembers founded clans by person and idempotency key, so a request sent twice does not found a
 * second clan.
 */
const creations = defineState(() => createRepeats<Clan>());

/** Everything that somebody does with their own clan. Leaving works at all times. */
export function ownGuilds(sandbox: Sandbox, routes: Hono): void {
  routes.get(routeOf(guildPaths.me), (c) => {
    needGuildsOn(sandbox);
    const viewer = ownViewerOf(sandbox, c);
    const clan = clanOf(sandbox, viewer.person.id);
    // Worked out even for somebody who already has a clan, so the guild and the invitations can
    // both be filled in one answer.
    const waiting = invitationsFor(sandbox, viewer.person.id);
    const { page, nextCursor } = pageAfter(waiting, c.req.query('inviteCursor'), PAGE_SIZE);
    return done(c, {
      guild: clan ? shownGuild(sandbox, clan, viewer) : null,
      viewerRole: clan ? roleIn(clan, viewer.person.id) : null,
      invites: page.map((invitation) => shownToInvitee(sandbox, invitation, viewer)),
      nextInviteCursor: nextCursor,
    });
  });

  routes.post(routeOf(guildPaths.guilds), async (c) => {
    needGuildsOn(sandbox);
    const viewer = ownViewerOf(sandbox, c);
    // The key and the consent are split off, which leaves in fields only the look of the clan.
    // That remainder is what once receives beside the key and what readLook reads.
    const { idempotencyKey, consentVersion, ...fields } = await bodyOf(c);
    const key = needText({ idempotencyKey }, 'idempotencyKey');
    // A refusal is not remembered: the same key may found a clan later.
    const { made } = creations(sandbox).once(viewer.person.id, key, fields, () => {
      needConsent({ consentVersion });
      return foundClan(sandbox, viewer.person.id, readLook(fields));
    });
    // A repeated request is answered from the clan as it is now, not from a stored copy of the
    // first answer.
    return done(c, shownGuild(sandbox, made, viewer));
  });

  const guildPath = routeOf(guildPaths.guild(':id'));
  routes.get(guildPath, (c) => {
    needGuildsOn(sandbox);
    const viewer = ownViewerOf(sandbox, c);
    const clan = needActive(needOwnClan(sandbox, viewer.person, idOf(c)));
    // Other members get an empty list rather than a refusal, so the answer has the same form for
    // everybody in the clan.
    const sent = clan.ownerId === viewer.person.id ? invitationsFrom(sandbox, clan) : [];
    const { page, nextCursor } = pageAfter(sent, c.req.query('inviteCursor'), PAGE_SIZE);
    return done(c, {
      ...shownDetail(sandbox, clan, viewer, periodOf(c)),
      invites: page.map((invitation) => shownToOwner(sandbox, invitation, viewer)),
      nextInviteCursor: nextCursor,
    });
  });
  routes.patch(guildPath, async (c) => {
    needGuildsOn(sandbox);
    // Both ownership and an active clan are required before the body is even read.
    const clan = needActive(needOwnedClan(sandbox, requireCaller(sandbox, c), idOf(c)));
    const { name, tag, icon, color } = clan;
    changeLook(sandbox, clan, readLook(await bodyOf(c), { name, tag, icon, color }));
    return done(c);
  });

  // Asks neither whether clans are switched on nor whether this one is active, so members of a
  // suspended clan can still get out.
  routes.post(routeOf(guildPaths.leave(':id')), (c) => {
    const person = requireCaller(sandbox, c);
    const clan = needOwnClan(sandbox, person, idOf(c));
    // The owner has to stay, since a clan without its owner among the members would have nobody to
    // manage it.
    if (clan.ownerId === person.id)
      throw new Refusal(409, 'OWNER', 'Archive the clan, or make somebody else its owner first.');
    endMembership(sandbox, clan, person.id);
    return done(c);
  });
  // Needs only ownership: a suspended clan can be archived too.
  routes.post(routeOf(guildPaths.archive(':id')), (c) => {
    archiveClan(sandbox, needOwnedClan(sandbox, requireCaller(sandbox, c), idOf(c)));
    return done(c);
  });

  // Guards removal and transfer alike. The owner is refused, so they can neither remove themselves
  // nor hand the clan to themselves, and the new owner is always somebody who already belongs to
  // it.
  const needOther = (clan: Clan, userId: string) => {
    if (userId === clan.ownerId || !isClanMember(sandbox, clan.id, userId)) throw notFound('This member');
    return userId;
  };
  routes.delete(routeOf(guildPaths.member(':id', ':userId')), (c) => {
    needGuildsOn(sandbox);
    const clan = needActive(needOwnedClan(sandbox, requireCaller(sandbox, c), idOf(c)));
    endMembership(sandbox, clan, needOther(clan, c.req.param('userId') ?? ''));
    return done(c);
  });
  routes.post(routeOf(guildPaths.transfer(':id')), async (c) => {
    needGuildsOn(sandbox);
    const clan = needActive(needOwnedClan(sandbox, requireCaller(sandbox, c), idOf(c)));
    // Roles are not stored but derived from ownerId, so this one assignment makes the new owner
    // and turns the former one into an ordinary member.
    clan.ownerId = needOther(clan, needText(await bodyOf(c), 'userId'));
    return done(c);
  });
}
