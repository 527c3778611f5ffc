/*
 * Serves the profiles of people, the suggestions, the list of those a person follows, and
 * following itself. Profiles are drawn by shownProfile for whoever is looking, so the same member
 * can look different to different viewers. Reading a profile or the suggestions works with
 * viewerOf, while the followed list and following need ownViewerOf, as they concern the caller's
 * own list. The follow route also reads the settings of ownAccount to decide on a prompt.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { idOf, notFound, numberOf, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { followedMembers, followProfile } from '../../../world/social/follows.ts';
import { type Member, memberByProfile } from '../../../world/social/members.ts';
import { shownProfile, suggestedMembers } from '../../../world/social/profiles.ts';
import { socialSettingsOf } from '../ownAccount.ts';
import { done, ownViewerOf, routeOf, socialRoutes, viewerOf } from '../socialRoutes.ts';

/**
 * The id is lowercased first, so its letter case does not matter. An unknown one ends the request
 * with a refusal.
 */
const needMember = (sandbox: Sandbox, profileId: string): Member => {
  const member = memberByProfile(sandbox, profileId.toLowerCase());
  if (!member) throw notFound('This profile');
  return member;
};

/** People's profiles, and following them. */
export function profiles(sandbox: Sandbox): void {
  /** Whoever has not chosen yet is asked once whether they want to hear of trades. */
  const promptFor = (personId: string) => {
    const { notificationPreferences, notificationPromptAcknowledgements } = socialSettingsOf(
      sandbox,
      personId,
    );
    // With the settings a person starts with, both switches are false, so they are asked. Turning
    // either one on ends it; until then each further follow brings the prompt again.
    const isAsked =
      !notificationPreferences.followingTrades && !notificationPromptAcknowledgements.followingTrades;
    return isAsked ? { type: 'following_trades' } : null;
  };

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.profile(':id')), (c) =>
      done(c, shownProfile(sandbox, needMember(sandbox, idOf(c)), viewerOf(sandbox, c))),
    );
    routes.get(routeOf(socialPaths.suggestedProfiles), (c) => {
      const viewer = viewerOf(sandbox, c);
      const members = suggestedMembers(sandbox, viewer.person, numberOf(c, 'limit', 20, 50));
      return done(
        c,
        members.map((member) => shownProfile(sandbox, member, viewer)),
      );
    });
    routes.get(routeOf(socialPaths.following), (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const offset = numberOf(c, 'offset', 0, 10_000);
      // The whole list is fetched and then cut: an offset of 100 with a limit of 50 gives the
      // items 100 to 149. An offset past the end gives an empty list.
      const members = followedMembers(sandbox, viewer.person.id);
      return done(
        c,
        members
          .slice(offset, offset + numberOf(c, 'limit', 50))
          .map((member) => ({ profile: shownProfile(sandbox, member, viewer) })),
      );
    });
    // One handler serves both directions, as they differ only in the flag passed on: PUT follows
    // and DELETE stops following.
    routes.on(['PUT', 'DELETE'], routeOf(socialPaths.followedProfile(':id')), (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const { person } = viewer;
      const member = needMember(sandbox, idOf(c));
      // Applies to DELETE as well, so one's own profile is refused whichever method is used.
      if (member.userId === person.id) throw new Refusal(409, 'OWN_PROFILE', 'Nobody can follow themselves.');
      const isFollowing = c.req.method === 'PUT';
      // Has to come before shownProfile below, which then builds the answer from the new state.
      followProfile(sandbox, person.id, member.profileId, isFollowing);
      const notificationPrompt = isFollowing ? promptFor(person.id) : null;
      return done(c, { ...shownProfile(sandbox, member, viewer), notificationPrompt });
    });
  });
}
