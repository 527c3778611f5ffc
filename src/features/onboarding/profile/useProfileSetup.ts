import { useEffect, useRef, useState } from 'react';
import { ANALYTICS_EVENTS } from '@/core/analytics';
import { messageOf } from '@/core/errorMessage';
import { type LinkedXAccount, readXAccount } from '@/features/settings/links/useXLink';
import { getXUsernameSuggestion } from '@/features/settings/username/usernames';
import { useUsernameField } from '@/features/settings/username/useUsernameField';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { hasLinkedX } from '../launch/profileSetupMode';
import type { ProfileSetupRuntime } from './profileSetupRuntime';
import { type SuggestionSeed, useUsernameSuggestions } from './useUsernameSuggestions';

/** Links X and claims a name, in any order. Both lead on to where the person came from. */
export function useProfileSetup(showXPrompt: boolean, runtime: ProfileSetupRuntime) {
  const { t } = useTranslation();
  const { user } = runtime;
  // What is saved here changes the profile, but not what this screen is about.
  const [asksForName] = useState(() => !user?.userName?.trim());
  const [linkedX, setLinkedX] = useState<LinkedXAccount | null>(null);
  const [failure, setFailure] = useState<{ action: 'connect' | 'claim'; message: string } | null>(null);
  const [running, setRunning] = useState<'connect' | 'claim' | null>(null);
  const [seed, setSeed] = useState<SuggestionSeed | null>(null);
  const field = useUsernameField(runtime.checkUsername, {
    onTaken: (name) => setSeed({ source: 'typed', seed: name, excluded: name }),
  });
  const suggestions = useUsernameSuggestions(seed, runtime.checkUsername);
  // An answer that was lost on its way here may still have reached the profile.
  const connectedX = linkedX ?? (user && hasLinkedX(user) ? readXAccount(user.x) : null);

  const isBusy = useRef(false);
  const isToldOfReferral = useRef(false);
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);

  const track = (step: string) =>
    void runtime.track(ANALYTICS_EVENTS.FLOW_STEP_COMPLETED, { flow: 'profile_setup', step });

  /** Whoever has left meanwhile is not called away from where they are. */
  const finish = () => {
    if (isHere.current) runtime.finish();
  };

  async function run(action: 'connect' | 'claim', work: () => Promise<void>) {
    if (isBusy.current) return;
    isBusy.current = true;
    setFailure(null);
    setRunning(action);
    await work();
    isBusy.current = false;
    setRunning(null);
  }

  async function linkX() {
    const account = await runtime.linkX();
    if (!account) return;
    setLinkedX(account);
    await runtime.markXPromptHandled();
    haptics.success();
    track('x_connected');
    if (!asksForName) {
      if (await runtime.applyReferral()) finish();
      return;
    }
    const handle = account.username ?? '';
    const suggested = getXUsernameSuggestion(handle);
    if (suggested) field.type(suggested);
    else if (handle) setSeed({ source: 'x', seed: handle });
  }

  async function claim() {
    const isSkippingX = showXPrompt && !connectedX;
    // Whoever has typed a friend's code takes it for given.
    if (!(await runtime.applyReferral())) return;
    const isSaved = await runtime.updateUsername(field.name).catch(() => false);
    if (!isSaved) {
      const message = t(
        'wallet.profileSetup.claim.updateError',
        "We couldn't claim that username. Please try again.",
      );
      setFailure({ action: 'claim', message });
      return;
    }
    haptics.success();
    if (isSkippingX) {
      await runtime.markXPromptHandled().catch(() => undefined);
      track('x_skipped');
    }
    finish();
  }

  return {
    asksForName,
    asksForX: showXPrompt,
    connectedX,
    field,
    suggestions,
    message: failure?.action === 'connect' && connectedX ? null : (failure?.message ?? null),
    isConnecting: running === 'connect' || runtime.isLinkingX,
    isClaiming: running === 'claim',
    canClaim: field.isValid && !field.isTaken,
    handleConnectX: () =>
      run('connect', () =>
        linkX().catch((error: unknown) => {
          const fallback = t(
            'wallet.profileSetup.xError',
            "We couldn't connect X. Try again or do it later.",
          );
          setFailure({ action: 'connect', message: messageOf(error) ?? fallback });
        }),
      ),
    handleClaimUsername: () => (field.isValid && !field.isTaken ? run('claim', claim) : undefined),
    /** No to X is an answer. A missing name is asked for again with the next start, and X with it. */
    async handleLater() {
      if (isBusy.current) return;
      isBusy.current = true;
      const isApplied = await runtime.applyReferral();
      isBusy.current = false;
      // Nobody is kept by a friend's code that can't be applied, once they have read so.
      const mayLeave = isToldOfReferral.current && (asksForName || !connectedX);
      if (!isApplied && !mayLeave) {
        isToldOfReferral.current = true;
        return;
      }
      if (!asksForName && !connectedX) {
        await runtime.markXPromptHandled().catch(() => undefined);
        track('x_skipped');
      }
      finish();
    },
  };
}
