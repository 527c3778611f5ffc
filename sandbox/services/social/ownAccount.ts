/*
 * Shows signed-in people their own account and lets them change their notification settings. Both
 * routes answer with the object that accountOf builds, so a change is followed at once by the full
 * new state. The settings live in one record for each person, which socialSettingsOf hands out and
 * changeSettings alters in place.
 */
import type { Context } from 'hono';
import { socialPaths } from '../../../src/core/backendPaths.ts';
import { bodyOf, type Json, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { memberOf } from '../../world/social/members.ts';
import { shownProfile } from '../../world/social/profiles.ts';
import { done, socialRoutes, viewerOf } from './socialRoutes.ts';

type Switches = Record<string, boolean>;

/**
 * The keys of this record and of its groups are also the list of what can be saved: changeSettings
 * refuses names that are not there.
 */
interface SocialSettings {
  notificationPreferences: Switches;
  /** Prompts that the person has seen. */
  notificationPromptAcknowledgements: Switches;
}

const settings = defineState(() => new Map<string, SocialSettings>());

/** What the person has chosen; made when first asked for. */
export function socialSettingsOf(sandbox: Sandbox, personId: string): SocialSettings {
  const known = settings(sandbox).get(personId);
  if (known) return known;
  const fresh: SocialSettings = {
    notificationPreferences: { followingTrades: false, newFollowers: true },
    notificationPromptAcknowledgements: { followingTrades: false },
  };
  // The stored object itself is returned, here and on later calls, so whoever changes it changes
  // what is kept.
  settings(sandbox).set(personId, fresh);
  return fresh;
}

/** The signed-in person's own social account. */
export function ownAccount(sandbox: Sandbox): void {
  const accountOf = (c: Context, person: Person) => {
    const { userName, avatar } = profileOf(sandbox, person);
    return {
      id: person.id,
      userName,
      avatar,
      settings: socialSettingsOf(sandbox, person.id),
      profile: shownProfile(sandbox, memberOf(sandbox, person), viewerOf(sandbox, c)),
    };
  };
  socialRoutes(sandbox, (routes) => {
    routes.get(`/v1${socialPaths.me}`, (c) => done(c, accountOf(c, requireCaller(sandbox, c))));
    routes.patch(`/v1${socialPaths.settings}`, async (c) => {
      const person = requireCaller(sandbox, c);
      // The body is checked and applied before accountOf runs below, so the answer carries the new
      // values.
      changeSettings(socialSettingsOf(sandbox, person.id), await bodyOf(c));
      return done(c, accountOf(c, person));
    });
  });
}

/** Changes all that is named, or nothing. */
function changeSettings(stored: SocialSettings, changes: Json): void {
  // All groups are checked before the first one is written. One bad name or value throws here and
  // leaves the settings as they were.
  const groups = Object.entries(changes).map(([name, switches]) => {
    const group = name in stored ? stored[name as keyof SocialSettings] : undefined;
    // Each switch must already exist in its group and be true or false. A group given as null
    // passes and changes nothing.
    const isGood =
      group &&
      typeof switches === 'object' &&
      Object.entries(switches ?? {}).every(([key, value]) => key in group && typeof value === 'boolean');
    if (!isGood) throw new Refusal(400, 'INVALID_SETTINGS', `${name} cannot be saved like this.`);
    return [group, switches] as const;
  });
  // Merges rather than replaces: sending only newFollowers leaves followingTrades as it was.
  for (const [group, switches] of groups) Object.assign(group, switches);
}
