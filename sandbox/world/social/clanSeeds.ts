/*
 * Deals the crowd out into the starting clans: each look takes the next few members from one
 * shrinking list, so nobody lands in two. Size and joining times follow from a hash of the clan's
 * name, so renaming a look changes them, and reordering the looks changes who belongs where.
 */
import { digest } from '../../api.ts';
import { chanceAt, hashText } from '../noise.ts';
import type { Clan, ClanLook } from './clanModel.ts';
import { crowdMembers } from './members.ts';

const DAY_MS = 86_400_000;

const LOOKS: readonly (readonly [ClanLook['name'], ClanLook['tag'], ClanLook['icon'], ClanLook['color']])[] =
  [
    ['Late Polls Club', 'POLLS', 'moon', 'purple'],
    ['Fourth Quarter', '4TH', 'bolt', 'lime'],
    ['Half Kelly', 'KELLY', 'compass', 'blue'],
    ['Stadium Lights', 'LIGHT', 'flame', 'orange'],
    ['The Long Shots', 'LONG', 'star', 'pink'],
    ['Barometer', 'BARO', 'compass', 'lime'],
    ['Quiet Money', 'QUIET', 'wolf', 'blue'],
    ['Rate Cut Radio', 'RATES', 'bolt', 'orange'],
    ['Closing Line', 'CLOSE', 'star', 'purple'],
    ['Underdog Society', 'DOGS', 'wolf', 'pink'],
    ['Red Carpet Desk', 'REDC', 'flame', 'pink'],
    ['Block by Block', 'BLOCK', 'moon', 'blue'],
  ];

/** The clans that are there at the start. The same people of the crowd belong to them in every sandbox. */
export function seededClans(now: number): Clan[] {
  // A copy, because `splice` empties it and the crowd's own list is shared.
  const free = [...crowdMembers()];
  return LOOKS.map(([name, tag, icon, color]) => {
    const seed = hashText(name);
    // A chance of 0.5 gives 3 + 3 = 6 members.
    const size = 3 + Math.floor(chanceAt(seed, 0) * 6);
    // Draw 0 went to the size, hence `place + 1`. A chance of 0.5 means joining 22 days ago.
    const memberships = free.splice(0, size).map(({ userId }, place) => ({
      userId,
      joinedAt: now - Math.round((4 + chanceAt(seed, place + 1) * 36) * DAY_MS),
    }));
    // Has to come before the owner is picked: the earliest to join owns the clan.
    memberships.sort((one, other) => one.joinedAt - other.joinedAt);
    return {
      id: digest('seeded clan', name).slice(0, 24),
      name,
      tag,
      icon,
      color,
      ownerId: memberships[0]?.userId ?? '',
      status: 'active',
      memberships,
    };
  });
}
