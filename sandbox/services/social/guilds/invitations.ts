/*
 * Keeps the invitations to clans and works out what state each is in. An invitation is made by
 * inviteMember, found again by needInvitation, checked by needPending and then accepted by
 * acceptInvitation. Only an answer is ever stored; expiry and the end of a clan are worked out
 * from the clock and the clan at each read, so no timer or clean-up is needed. The two shown
 * functions give the invitee's and the owner's view of the same record.
 */
import { digest, notFound, Refusal } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import type { Clan } from '../../../world/social/clanModel.ts';
import { clanOf, findClan, joinClan } from '../../../world/social/clans.ts';
import { allMembers, memberByUser } from '../../../world/social/members.ts';
import type { Viewer } from '../../../world/social/posts.ts';
import { shownGuild, shownPerson } from './guildViews.ts';

/**
 * Seven days, or 604,800,000 milliseconds, counted on the sandbox's own clock.
 */
const LIFE_MS = 7 * 86_400_000;

export interface Invitation {
  id: string;
  clanId: string;
  inviterId: string;
  inviteeId: string;
  expiresAt: number;
  /**
   * Absent until somebody answers or the invitation is taken back. Expiry is never written here.
   */
  answer?: 'accepted' | 'declined' | 'taken back';
}

const invitations = defineState(() => new Map<string, Invitation>());

/** "pending" is the only state in which it can be answered. */
function statusOf(sandbox: Sandbox, { answer, expiresAt, clanId }: Invitation): string {
  // A given answer wins over everything else: an accepted invitation stays accepted after its date
  // and after the clan is archived.
  if (answer) return answer;
  if (findClan(sandbox, clanId)?.status === 'archived') return 'no longer valid';
  // The moment of expiry itself already counts as expired.
  return sandbox.now() < expiresAt ? 'pending' : 'expired';
}

/**
 * The map keeps its entries in the order they were added, so reversing the copied list puts the
 * newest first.
 */
const pendingOnes = (sandbox: Sandbox) =>
  [...invitations(sandbox).values()].filter((one) => statusOf(sandbox, one) === 'pending').reverse();

/** Newest first. */
export const invitationsFrom = (sandbox: Sandbox, clan: Clan): Invitation[] =>
  pendingOnes(sandbox).filter(({ clanId }) => clanId === clan.id);

/**
 * Invitations to a suspended clan are left out here but remain pending. They come back if the clan
 * is restored before they expire.
 */
export const invitationsFor = (sandbox: Sandbox, userId: string): Invitation[] =>
  pendingOnes(sandbox).filter(
    ({ inviteeId, clanId }) => inviteeId === userId && findClan(sandbox, clanId)?.status === 'active',
  );

export function inviteMember(sandbox: Sandbox, clan: Clan, inviterId: string, username: string): Invitation {
  const name = username.trim().replace(/^@/, '').toLowerCase();
  const invitee = allMembers(sandbox).find((member) => name && member.username.toLowerCase() === name);
  if (!invitee) throw new Refusal(404, 'NOT_FOUND', 'Nobody has this username.');
  if (clanOf(sandbox, invitee.userId)?.id === clan.id)
    throw new Refusal(409, 'ALREADY_MEMBER', `@${invitee.username} already belongs to this clan.`);
  // Looks at pending invitations only, so somebody who declined, or let an earlier one expire, can
  // be invited again.
  if (invitationsFrom(sandbox, clan).some(({ inviteeId }) => inviteeId === invitee.userId))
    throw new Refusal(409, 'ALREADY_INVITED', `@${invitee.username} is already invited.`);
  const known = invitations(sandbox);
  // Invitations are never removed from the map, so its size differs for each new one and gives the
  // digest a fresh input even for the same clan.
  const invitation: Invitation = {
    id: digest('clan invitation', clan.id, known.size).slice(0, 24),
    clanId: clan.id,
    inviterId,
    inviteeId: invitee.userId,
    expiresAt: sandbox.now() + LIFE_MS,
  };
  known.set(invitation.id, invitation);
  return invitation;
}

/** An invitation that the person may know of. Others learn nothing of it. */
export function needInvitation(
  sandbox: Sandbox,
  id: string,
  isTheirs: (one: Invitation) => boolean,
): Invitation {
  // An id typed or pasted in capitals still finds its invitation.
  const invitation = invitations(sandbox).get(id.toLowerCase());
  // An unknown id and somebody else's invitation get the same answer, so the reply does not reveal
  // that the invitation exists.
  if (!invitation || !isTheirs(invitation)) throw notFound('This invitation');
  return invitation;
}

export function needPending(sandbox: Sandbox, invitation: Invitation): void {
  const status = statusOf(sandbox, invitation);
  if (status !== 'pending') throw new Refusal(409, 'ANSWERED', `This invitation is ${status}.`);
}

/**
 * Expects an invitation that is still pending; needPending checks that, not this function. The
 * clan must be active as well, because an invitation to a suspended clan is still pending.
 */
export function acceptInvitation(sandbox: Sandbox, invitation: Invitation): Clan {
  const clan = findClan(sandbox, invitation.clanId);
  if (clan?.status !== 'active') throw new Refusal(409, 'SUSPENDED', 'This clan is unavailable.');
  // Joining comes before the answer is stored. If joinClan throws, the invitation stays unanswered
  // and can be tried again.
  joinClan(sandbox, clan, invitation.inviteeId);
  invitation.answer = 'accepted';
  return clan;
}

/**
 * The status alone does not say whether the invitee can act: for a suspended clan it may be
 * "pending" while canRespond is false. An archived clan is shown as null.
 */
export function shownToInvitee(sandbox: Sandbox, invitation: Invitation, viewer: Viewer) {
  const clan = findClan(sandbox, invitation.clanId);
  const inviter = memberByUser(sandbox, invitation.inviterId);
  const status = statusOf(sandbox, invitation);
  return {
    id: invitation.id,
    guild: clan && clan.status !== 'archived' ? shownGuild(sandbox, clan, viewer) : null,
    inviter: inviter ? shownPerson(inviter, viewer.origin) : null,
    canRespond: status === 'pending' && clan?.status === 'active',
    status,
    expiresAt: new Date(invitation.expiresAt).toISOString(),
  };
}

export function shownToOwner(sandbox: Sandbox, invitation: Invitation, { origin }: Viewer) {
  const invitee = memberByUser(sandbox, invitation.inviteeId);
  return {
    id: invitation.id,
    invitee: invitee && shownPerson(invitee, origin),
    status: statusOf(sandbox, invitation),
    expiresAt: new Date(invitation.expiresAt).toISOString(),
  };
}
