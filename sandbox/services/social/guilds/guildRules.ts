import type { Context } from 'hono';
import { type Json, notFound, Refusal } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import type { Person } from '../../../world/people/people.ts';
import {
  CLAN_COLORS,
  CLAN_ICONS,
  type Clan,
  type ClanLook,
  PERIODS,
  type Period,
} from '../../../world/social/clanModel.ts';
import { clanOf, findClan } from '../../../world/social/clans.ts';

/** Whether the backend has switched clans off. */
export const guildSwitch = defineState(() => ({ isOff: false }));

export function needGuildsOn(sandbox: Sandbox): void {
  if (guildSwitch(sandbox).isOff) throw new Refusal(503, 'GUILDS_DISABLED', 'GUILDS_DISABLED');
}

const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

/** Nobody's membership or performance is shared without their word on the present text. */
export function needConsent({ consentVersion }: Json): void {
  if (consentVersion !== 'guild-v1') throw invalid('Agree to clan performance sharing first.');
}

const KNOWN = ['name', 'tag', 'icon', 'color'];

/** What the request wants the clan to look like; when editing, over what it looks like now. */
export function readLook(fields: Json, before?: ClanLook): ClanLook {
  const unknown = Object.keys(fields).find((name) => !KNOWN.includes(name));
  if (unknown) throw invalid(`${unknown} can’t be set.`);
  const { name, tag, icon, color } = { ...before, ...fields };
  if (typeof name !== 'string' || name !== name.trim() || name.length < 3 || name.length > 32)
    throw invalid('A clan’s name has 3 to 32 characters.');
  if (typeof tag !== 'string' || !/^[A-Z0-9]{2,5}$/.test(tag))
    throw invalid('A tag has 2 to 5 capital letters or digits.');
  const known = {
    icon: CLAN_ICONS.find((one) => one === icon),
    color: CLAN_COLORS.find((one) => one === color),
  };
  if (!known.icon || !known.color) throw invalid('This emblem is unknown.');
  return { name, tag, icon: known.icon, color: known.color };
}

export function periodOf(c: Context): Period {
  const word = c.req.query('period') ?? 'all';
  const period = (Object.keys(PERIODS) as Period[]).find((one) => one === word);
  if (!period) throw invalid('This period is unknown.');
  return period;
}

/** A clan that everybody may see. */
export function needPublicClan(sandbox: Sandbox, id: string): Clan {
  const clan = findClan(sandbox, id);
  if (clan?.status !== 'active') throw notFound('This clan');
  return clan;
}

/** The clan that the person belongs to, by the id that the path names. */
export function needOwnClan(sandbox: Sandbox, person: Person, id: string): Clan {
  const clan = clanOf(sandbox, person.id);
  if (clan?.id !== id.toLowerCase()) throw new Refusal(403, 'FORBIDDEN', 'You don’t belong to this clan.');
  return clan;
}

export function needOwnedClan(sandbox: Sandbox, person: Person, id: string): Clan {
  const clan = needOwnClan(sandbox, person, id);
  if (clan.ownerId !== person.id) throw new Refusal(403, 'FORBIDDEN', 'Only the clan’s owner can do this.');
  return clan;
}

/** The same for what a suspended clan cannot do. */
export function needActive(clan: Clan): Clan {
  if (clan.status !== 'active') throw new Refusal(403, 'SUSPENDED', 'This clan is unavailable.');
  return clan;
}
