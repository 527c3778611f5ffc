/*
 * Sets up everything about clans in a sandbox: the three groups of routes, registered together
 * through socialRoutes, and the levers that change clans from outside the app. The levers take a
 * clan by its name, find it with needClan and then call the same world functions and invitation
 * code that the routes rely on. The switch lever changes the state that guildRules keeps.
 */
import { Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { personByEmail } from '../../../world/people/people.ts';
import { allClans, suspendClan } from '../../../world/social/clans.ts';
import { memberOf } from '../../../world/social/members.ts';
import { socialRoutes } from '../socialRoutes.ts';
import { guildInvites } from './guildInvites.ts';
import { guildSwitch } from './guildRules.ts';
import { inviteMember } from './invitations.ts';
import { ownGuilds } from './ownGuilds.ts';
import { publicGuilds } from './publicGuilds.ts';

/** Clans. The backend's own word for them is "guild". */
export function guilds(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    ownGuilds(sandbox, routes);
    guildInvites(sandbox, routes);
    publicGuilds(sandbox, routes);
  });
  addGuildLevers(sandbox);
}

function addGuildLevers(sandbox: Sandbox): void {
  // Only archived clans are left out. A suspended one has to stay findable, or it could not be
  // restored by name.
  const living = () => allClans(sandbox).filter(({ status }) => status !== 'archived');
  const clan = field.text('Clan', {
    example: 'Half Kelly',
    // Passed as a function that reads the clans at each call, so clans founded or renamed later
    // are suggested too.
    suggestions: () => living().map(({ name }) => name),
  });
  // Letter case is ignored, so "half kelly" finds "Half Kelly". If two names differ only in case,
  // the first in the list is taken.
  const needClan = (name: string) => {
    const found = living().find((one) => one.name.toLowerCase() === name.toLowerCase());
    if (!found) throw new Refusal(404, 'NOT_FOUND', `There is no clan called ${name}.`);
    return found;
  };

  addLever(sandbox, {
    path: '/guilds/invitations',
    name: 'Invite somebody to a clan',
    about: 'Its owner invites them, as from their own phone.',
    fields: { email: field.email('Person'), clan },
    run({ email, clan: name }) {
      // inviteMember looks people up by username, so the email is first turned into the member's
      // username.
      const { username } = memberOf(sandbox, personByEmail(sandbox, email).person);
      const inviting = needClan(name);
      // The owner's id is passed as the inviter, which makes the invitee see the owner as the
      // sender. The refusals of inviteMember, such as for somebody already invited, apply here
      // too.
      const { id } = inviteMember(sandbox, inviting, inviting.ownerId, username);
      return { message: `Invited. It opens at /guilds/invite/${id}.`, data: { id } };
    },
  });
  addLever(sandbox, {
    path: '/guilds/suspended',
    name: 'Suspend a clan',
    about: 'Hides it. Its members can only leave.',
    fields: { clan },
    run({ clan: name }) {
      suspendClan(sandbox, needClan(name), true);
      return { message: `${name} is suspended.` };
    },
  });
  addLever(sandbox, {
    path: '/guilds/suspended',
    method: 'DELETE',
    name: 'Restore a clan',
    about: 'Ends its suspension.',
    fields: { clan },
    run({ clan: name }) {
      suspendClan(sandbox, needClan(name), false);
      return { message: `${name} is back.` };
    },
  });
  addLever(sandbox, {
    path: '/guilds/switch',
    name: 'Switch clans off or on',
    about: 'While they are off, every request but leaving is refused with GUILDS_DISABLED.',
    fields: { on: field.yesOrNo('On') },
    run({ on }) {
      // The state holds the opposite of the field: "on" set to yes stores isOff as false.
      guildSwitch(sandbox).isOff = !on;
      return { message: `Clans are ${on ? 'on' : 'off'}.` };
    },
  });
}
