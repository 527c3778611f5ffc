import { type Href, router } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { isRecord } from '@/core/records';
import { holdGuestPlace } from '@/features/discovery/feed/guestPlace';
import { whenIdle } from '@/platform/idle';
import { buildProfileSetupHref } from './profileSetupLink';
import {
  type ProfileSetupMode,
  type ProfileSetupUser,
  profileSetupModeIncludesSocial,
  resolveProfileSetupMode,
} from './profileSetupMode';

const PROFILE_SETUP_PATH = '/profile-setup';

/** How far the person has come with the profile screen since the step began. */
interface ProfileVisit {
  isOpened: boolean;
  isReached: boolean;
}

const NO_VISIT: ProfileVisit = { isOpened: false, isReached: false };

/** What to do next while the profile step is the active one. */
export function getProfileMove(
  visit: ProfileVisit,
  { path, isBlocked, mode }: { path: string; isBlocked: boolean; mode: ProfileSetupMode | null },
): 'reach' | 'open' | 'end' | null {
  if (path === PROFILE_SETUP_PATH) return visit.isReached ? null : 'reach';
  if (isBlocked || mode === null) return null;
  if (mode === 'none') return visit.isReached || !visit.isOpened ? 'end' : null;
  // After a reload they were there without being led. Whoever leaves is not led back.
  return visit.isOpened || visit.isReached ? null : 'open';
}

/** What the profile lacks; null until that is known. */
export function useProfileSetupMode(user: ProfileSetupUser, path: string): ProfileSetupMode | null {
  const [answer, setAnswer] = useState<{ mode: ProfileSetupMode; isAtProfile: boolean }>();
  const { id, userName } = user;
  const xId = isRecord(user.x) ? user.x.id : undefined;
  // Whoever says no to X changes nothing in their profile: the mode is found out anew when they leave the screen.
  const isAtProfile = path === PROFILE_SETUP_PATH;
  useEffect(() => {
    let isNewest = true;
    void resolveProfileSetupMode({ id, userName, x: { id: xId } }).then((mode) => {
      if (isNewest) setAnswer({ mode, isAtProfile });
    });
    return () => {
      isNewest = false;
    };
  }, [id, userName, xId, isAtProfile]);
  // What was missing before they went there would lead them straight back.
  return answer?.isAtProfile === isAtProfile ? answer.mode : null;
}

interface ProfileStepInput {
  isActive: boolean;
  isBlocked: boolean;
  mode: ProfileSetupMode | null;
  path: string;
  /** The path with its query: where the person returns to. */
  href: string;
  onEnd: () => void;
}

/** Leads to the profile screen and waits until the profile lacks nothing. `isLeft`: they went on without answering. */
export function useProfileStep({ isActive, isBlocked, mode, path, href, onEnd }: ProfileStepInput) {
  const [visit, setVisit] = useState(NO_VISIT);
  const open = useEffectEvent((missing: ProfileSetupMode) => {
    const showXPrompt = profileSetupModeIncludesSocial(missing);
    // Unguarded: right after a press that signed somebody in, the guard would drop it.
    router.replace(buildProfileSetupHref(href, { showXPrompt }) as Href);
  });
  const end = useEffectEvent(onEnd);

  useEffect(() => {
    if (!isActive) return;
    const move = getProfileMove(visit, { path, isBlocked, mode });
    if (move === 'reach') setVisit({ ...visit, isReached: true });
    if (move === 'open' && mode) {
      setVisit({ ...visit, isOpened: true });
      open(mode);
    }
    if (move === 'end') {
      setVisit(NO_VISIT);
      end();
    }
  }, [isActive, isBlocked, mode, path, visit]);

  // A guest who signed in to buy something finds it again, though the profile screen took the feed's place.
  const isAway = isActive && visit.isOpened;
  useEffect(() => {
    if (!isAway) return;
    const release = holdGuestPlace();
    return () => void whenIdle(release);
  }, [isAway]);

  const isStillLacking = mode !== null && mode !== 'none';
  return { isLeft: isActive && visit.isReached && path !== PROFILE_SETUP_PATH && isStillLacking };
}
