import type { Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { findEvent, findMarket } from '../../world/markets/world.ts';
import type { Person } from '../../world/people/people.ts';
import type { Clan } from '../../world/social/clanModel.ts';
import { findClan, isClanMember } from '../../world/social/clans.ts';
import { memberByUser } from '../../world/social/members.ts';
import { canRead, findPost } from '../../world/social/posts.ts';

type Post = NonNullable<ReturnType<typeof findPost>>;

/** A room by its own id. A market's room is asked for by other names, too: its slug, its id, those of its event. */
export type Room = { id: string } & (
  | { kind: 'global' }
  | { kind: 'market'; market: WorldMarket }
  | { kind: 'post'; post: Post }
  | { kind: 'clan'; clan: Clan }
  | { kind: 'support'; ownerId: string }
);

const GLOBAL_ROOM: Room = { id: 'global', kind: 'global' };

export const marketRoom = (market: WorldMarket): Room => ({
  id: `market:${market.event.platform}:${market.conditionId}`,
  kind: 'market',
  market,
});

export const supportRoom = (ownerId: string): Room => ({
  id: `support:user:${ownerId}`,
  kind: 'support',
  ownerId,
});

/** The first market of an event speaks for all of it. */
function findMarketRoom(sandbox: Sandbox, venue: string, name: string): Room | undefined {
  const market = findMarket(sandbox, name) ?? findEvent(sandbox, name)?.markets[0];
  return market?.event.platform === venue ? marketRoom(market) : undefined;
}

export function findRoom(sandbox: Sandbox, name: string): Room | undefined {
  if (name === GLOBAL_ROOM.id) return GLOBAL_ROOM;
  const [, kind, subject = ''] = /^(market|social-post|guild|support:user):(.+)$/s.exec(name) ?? [];
  switch (kind) {
    case 'market': {
      const [, venue, market] = /^(polymarket|hyperliquid):(.+)$/s.exec(subject) ?? [];
      return venue && market ? findMarketRoom(sandbox, venue, market) : undefined;
    }
    case 'social-post': {
      const post = findPost(sandbox, subject);
      return post && { id: `social-post:${post.id}`, kind: 'post', post };
    }
    case 'guild': {
      const clan = findClan(sandbox, subject);
      return clan && { id: `guild:${clan.id}`, kind: 'clan', clan };
    }
    case 'support:user':
      return memberByUser(sandbox, subject) && supportRoom(subject);
    default:
      return undefined;
  }
}

/** Whoever signs in with this address answers for support. */
export const STAFF_EMAIL = 'support@example.com';

export const isStaff = (person: Person | undefined): boolean => person?.email === STAFF_EMAIL;

/** Whether somebody sees a room and what is in it. Guests read what is open to everybody. */
export function mayRead(sandbox: Sandbox, room: Room, person: Person | undefined): boolean {
  switch (room.kind) {
    case 'post':
      return canRead(room.post, person);
    case 'clan':
      return person !== undefined && isClanMember(sandbox, room.clan.id, person.id);
    case 'support':
      return person !== undefined && (person.id === room.ownerId || isStaff(person));
    default:
      return true;
  }
}
