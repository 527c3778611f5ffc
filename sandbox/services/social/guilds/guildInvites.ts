/*
 * Registers the routes by which clan invitations are sent, read, taken back and answered. Each
 * handler first checks that clans are switched on, then who is calling, and then looks up the clan
 * or invitation with a test of the caller's right to it. Taking back and declining write an answer
 * on the invitation instead of removing it, and needPending runs before any answer is given.
 */
import type { Hono } from 'hono';
import { guildPaths } from '../../../../src/core/backendPaths.ts';
import { bodyOf, idOf, needText, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { findClan } from '../../../world/social/clans.ts';
import { done, ownViewerOf, routeOf } from '../socialRoutes.ts';
import { needActive, needConsent, needGuildsOn, needOwnedClan } from './guildRules.ts';
import {
  acceptInvitation,
  inviteMember,
  needInvitation,
  needPending,
  shownToInvitee,
} from './invitations.ts';

/** Invitations: sent and taken back by a clan's owner, answered by those who are invited. */
export function guildInvites(sandbox: Sandbox, routes: Hono): void {
  routes.post(routeOf(guildPaths.invites(':id')), async (c) => {
    needGuildsOn(sandbox);
    const person = requireCaller(sandbox, c);
    // Ownership is checked first, so only the owner gets as far as the answer that the clan is
    // suspended.
    const clan = needActive(needOwnedClan(sandbox, person, idOf(c)));
    const { id } = inviteMember(sandbox, clan, person.id, needText(await bodyOf(c), 'username'));
    return done(c, { id });
  });

  const invitePath = routeOf(guildPaths.invite(':id'));
  routes.get(invitePath, (c) => {
    needGuildsOn(sandbox);
    const viewer = ownViewerOf(sandbox, c);
    const own = needInvitation(sandbox, idOf(c), ({ inviteeId }) => inviteeId === viewer.person.id);
    return done(c, shownToInvitee(sandbox, own, viewer));
  });
  routes.delete(invitePath, (c) => {
    needGuildsOn(sandbox);
    const person = requireCaller(sandbox, c);
    // The right belongs to whoever owns the clan now, not to whoever sent the invitation. If the
    // clan is not found, nobody passes.
    const sent = needInvitation(
      sandbox,
      idOf(c),
      ({ clanId }) => findClan(sandbox, clanId)?.ownerId === person.id,
    );
    needPending(sandbox, sent);
    sent.answer = 'taken back';
    return done(c);
  });

  routes.post(routeOf(guildPaths.response(':id')), async (c) => {
    needGuildsOn(sandbox);
    const person = requireCaller(sandbox, c);
    // The response is split off; what remains carries the consentVersion that needConsent reads.
    const { response, ...others } = await bodyOf(c);
    const own = needInvitation(sandbox, idOf(c), ({ inviteeId }) => inviteeId === person.id);
    needPending(sandbox, own);
    // Declining shares nothing, so it returns before consent is asked for.
    if (response === 'decline') {
      own.answer = 'declined';
      return done(c);
    }
    if (response !== 'accept') throw new Refusal(400, 'INVALID_REQUEST', 'Accept or decline.');
    // Must come before acceptInvitation, so that a missing consent leaves the invitation pending.
    needConsent(others);
    return done(c, { guildId: acceptInvitation(sandbox, own).id });
  });
}
