/*
 * Turns clans and their members into the plain objects that the guild routes send. shownGuild
 * builds the summary for lists, and shownDetail spreads that summary and adds the member list.
 * What a viewer sees depends on membership: a present member also gets their own role and, in the
 * detail, what each member has brought in. pageAfter cuts any list whose items have an id, so
 * clans, invitations and posts share one kind of cursor.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import type { Clan, Period } from '../../../world/social/clanModel.ts';
import { contributionsOf } from '../../../world/social/clanProfits.ts';
import { badgeOf, clanMembers, clanProfit, presentMemberships } from '../../../world/social/clans.ts';
import { avatarAt, type Member } from '../../../world/social/members.ts';
import type { Viewer } from '../../../world/social/posts.ts';

/**
 * A missing profit stays null and is marked unavailable, while a real zero becomes "0.00" and
 * counts as available.
 */
const pnlOf = (usd: number | null) => ({
  totalUsd: usd === null ? null : usd.toFixed(2),
  status: usd === null ? 'unavailable' : 'available',
});

export const roleIn = ({ ownerId }: Clan, userId: string) => (userId === ownerId ? 'owner' : 'member');

export const shownPerson = (member: Member, origin: string) => ({
  profileId: member.profileId,
  username: member.username,
  displayName: member.displayName,
  avatarUrl: avatarAt(origin, member),
});

/**
 * Only present memberships count, so somebody who has left is an outsider again. Without a user id
 * nobody matches.
 */
const isIn = (clan: Clan, userId: string | undefined) =>
  presentMemberships(clan).some((membership) => membership.userId === userId);

/** Who belongs to the clan. What each has brought it is for the other members only. */
function shownMembers(sandbox: Sandbox, clan: Clan, { person, origin }: Viewer) {
  const isTold = isIn(clan, person?.id);
  return clanMembers(sandbox, clan.id).map((member) => {
    // Somebody may have joined more than once. The last membership in the list is the one whose
    // contributions are shown.
    const membership = clan.memberships.findLast(({ userId }) => userId === member.userId);
    return {
      ...shownPerson(member, origin),
      ...withGaps({ userId: member.userId }, member.profileId, { userId: undefined }),
      role: roleIn(clan, member.userId),
      pnl: pnlOf(isTold && membership ? contributionsOf(sandbox, membership).all : null),
    };
  });
}

/** A clan as lists show it. */
export function shownGuild(sandbox: Sandbox, clan: Clan, viewer: Viewer, period: Period = 'all') {
  const { person, origin } = viewer;
  const members = clanMembers(sandbox, clan.id);
  return {
    ...badgeOf(clan),
    name: clan.name,
    status: clan.status,
    memberCount: members.length,
    membersPreview: members.slice(0, 3).map((member) => ({
      ...shownPerson(member, origin),
      role: roleIn(clan, member.userId),
    })),
    // It is worked out now and then, a young clan's not at all yet.
    pnl: withGaps(pnlOf(clanProfit(sandbox, clan, period)), `${clan.id}/${period}`, { totalUsd: null }),
    ...(person && isIn(clan, person.id) && { viewerRole: roleIn(clan, person.id) }),
  };
}

/**
 * The period applies to the clan's own profit only. The members' figures are for all time whatever
 * period is asked for.
 */
export const shownDetail = (sandbox: Sandbox, clan: Clan, viewer: Viewer, period: Period) => ({
  ...shownGuild(sandbox, clan, viewer, period),
  members: shownMembers(sandbox, clan, viewer),
});

/** A part of a list, and the cursor of the next one: the id of its last item. */
export function pageAfter<Item extends { id: string }>(
  items: readonly Item[],
  cursor: string | undefined,
  limit: number,
): { page: Item[]; nextCursor: string | null } {
  // A cursor that is not in the list gives -1 + 1 = 0, which starts again from the first item.
  const start = cursor ? items.findIndex(({ id }) => id === cursor) + 1 : 0;
  const page = items.slice(start, start + limit);
  // With 25 items and a limit of 10, the starts are 0, 10 and 20. The third page has no cursor, as
  // 20 + 10 is not below 25.
  return { page, nextCursor: start + limit < items.length ? (page.at(-1)?.id ?? null) : null };
}
