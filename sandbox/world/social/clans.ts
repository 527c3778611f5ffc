import { digest, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Clan, ClanLook, Membership, Period } from './clanModel.ts';
import { contributionsOf } from './clanProfits.ts';
import { seededClans } from './clanSeeds.ts';
import { type Member, memberByUser } from './members.ts';

/** A clan as badges show it. */
interface ClanBadge extends Pick<ClanLook, 'tag' | 'icon' | 'color'> {
  id: string;
}

interface Clans {
  byId: Map<string, Clan>;
  /** By user id. Nobody belongs to two clans. */
  clanIds: Map<string, string>;
  leaveListeners: ((clanId: string, userId: string) => void)[];
}

const clans = defineState((sandbox): Clans => {
  const seeded = seededClans(sandbox.now());
  return {
    byId: new Map(seeded.map((clan) => [clan.id, clan])),
    clanIds: new Map(seeded.flatMap(({ id, memberships }) => memberships.map(({ userId }) => [userId, id]))),
    leaveListeners: [],
  };
});

export const allClans = (sandbox: Sandbox): Clan[] => [...clans(sandbox).byId.values()];

/** Ids have no letter case. */
export const findClan = (sandbox: Sandbox, clanId: string): Clan | undefined =>
  clans(sandbox).byId.get(clanId.toLowerCase());

/** The clan that somebody belongs to, be it suspended or not. */
export function clanOf(sandbox: Sandbox, userId: string): Clan | undefined {
  const clanId = clans(sandbox).clanIds.get(userId);
  return clanId === undefined ? undefined : findClan(sandbox, clanId);
}

export const badgeOf = ({ id, tag, icon, color }: Clan): ClanBadge => ({ id, tag, icon, color });

/** The clan that is shown beside somebody's name. A suspended clan is hidden. */
export function clanBadgeOf(sandbox: Sandbox, { userId }: Pick<Member, 'userId'>): ClanBadge | null {
  const clan = clanOf(sandbox, userId);
  return clan?.status === 'active' ? badgeOf(clan) : null;
}

export const presentMemberships = ({ memberships }: Clan): Membership[] =>
  memberships.filter(({ left }) => !left);

/** Those who belong to it now, in the order in which they joined. */
export function clanMembers(sandbox: Sandbox, clanId: string): Member[] {
  const clan = findClan(sandbox, clanId);
  return clan ? presentMemberships(clan).flatMap(({ userId }) => memberByUser(sandbox, userId) ?? []) : [];
}

/** Whether the clan's rooms are open to somebody. Those of a suspended clan are closed to all. */
export function isClanMember(sandbox: Sandbox, clanId: string, userId: string): boolean {
  const clan = clanOf(sandbox, userId);
  return clan?.status === 'active' && clan.id === clanId.toLowerCase();
}

/** Tells of everybody for whom a clan's rooms close: they left, were removed, or the clan was archived or suspended. */
export function onClanLeft(sandbox: Sandbox, listener: (clanId: string, userId: string) => void): void {
  clans(sandbox).leaveListeners.push(listener);
}

const tellLeft = (sandbox: Sandbox, clanId: string, userId: string) => {
  for (const listener of clans(sandbox).leaveListeners) listener(clanId, userId);
};

const needFree = (sandbox: Sandbox, userId: string) => {
  if (clanOf(sandbox, userId)) throw new Refusal(409, 'IN_A_CLAN', 'You already belong to a clan.');
};

/** Names and tags belong to one living clan each. */
function needOwnLook(sandbox: Sandbox, { name, tag }: ClanLook, own?: Clan): void {
  const others = allClans(sandbox).filter((clan) => clan !== own && clan.status !== 'archived');
  const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();
  if (others.some((clan) => isSame(clan.name, name)))
    throw new Refusal(409, 'NAME_TAKEN', 'Another clan has this name.');
  if (others.some((clan) => isSame(clan.tag, tag)))
    throw new Refusal(409, 'TAG_TAKEN', 'Another clan has this tag.');
}

export function foundClan(sandbox: Sandbox, ownerId: string, look: ClanLook): Clan {
  needFree(sandbox, ownerId);
  needOwnLook(sandbox, look);
  const { byId, clanIds } = clans(sandbox);
  const clan: Clan = {
    ...look,
    id: digest('clan', ownerId, byId.size).slice(0, 24),
    ownerId,
    status: 'active',
    memberships: [{ userId: ownerId, joinedAt: sandbox.now() }],
  };
  byId.set(clan.id, clan);
  clanIds.set(ownerId, clan.id);
  return clan;
}

export function changeLook(sandbox: Sandbox, clan: Clan, look: ClanLook): void {
  needOwnLook(sandbox, look, clan);
  Object.assign(clan, look);
}

export function joinClan(sandbox: Sandbox, clan: Clan, userId: string): void {
  needFree(sandbox, userId);
  clan.memberships.push({ userId, joinedAt: sandbox.now() });
  clans(sandbox).clanIds.set(userId, clan.id);
}

/** Ends a membership, by whoever's wish. What the member brought stays with the clan. */
export function endMembership(sandbox: Sandbox, clan: Clan, userId: string): void {
  const membership = presentMemberships(clan).find((one) => one.userId === userId);
  if (!membership) return;
  const profits = contributionsOf(sandbox, membership);
  membership.left = { at: sandbox.now(), profits };
  clans(sandbox).clanIds.delete(userId);
  tellLeft(sandbox, clan.id, userId);
}

export function archiveClan(sandbox: Sandbox, clan: Clan): void {
  for (const { userId } of presentMemberships(clan)) endMembership(sandbox, clan, userId);
  clan.status = 'archived';
}

/** A suspended clan is hidden from everybody but its members, who can only leave it. */
export function suspendClan(sandbox: Sandbox, clan: Clan, isSuspended: boolean): void {
  clan.status = isSuspended ? 'suspended' : 'active';
  if (isSuspended) for (const { userId } of presentMemberships(clan)) tellLeft(sandbox, clan.id, userId);
}

/** What the clan has made together, former members included; null before anybody has traded. */
export function clanProfit(sandbox: Sandbox, { memberships }: Clan, period: Period): number | null {
  const parts = memberships
    .map((membership) => contributionsOf(sandbox, membership)[period])
    .filter((usd) => usd !== null);
  return parts.length > 0 ? parts.reduce((sum, usd) => sum + usd, 0) : null;
}
