import { useEffect, useRef, useState } from 'react';
import { noteOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { followRelayTransfer } from './followRelayTransfer';
import type { SentRelayOutcome } from './relayOutcome';
import {
  dropBridgeToast,
  findUnsettled,
  followUnsettled,
  type RelayProgress,
  type RelayTransfer,
  sendOverRelay,
} from './sendOverRelay';
import type { RelayTerms, UnsettledTransfer } from './unsettledTransfers';

interface Options {
  /** Hears of everything that follows, also after the screen has closed. */
  onChange?: (progress: RelayProgress) => void;
  /** The shared sheets stay open when the money leaves. */
  keepPresentation?: boolean;
}

interface Run {
  /** The same at every moment, also between two renders. */
  progress?: RelayProgress;
  show(next: RelayProgress): void;
}

/** The transfers of one screen, one at a time: sends them, and shows how the latest goes. */
export function useRelayTransfer({ onChange, keepPresentation }: Options) {
  const [progress, setProgress] = useState<RelayProgress>();
  const [terms, setTerms] = useState<RelayTerms>();
  const shown = useRef<Run>(undefined);
  useEffect(
    () => () => {
      shown.current = undefined;
    },
    [],
  );

  function begin(of: RelayTerms): Run {
    const run: Run = {
      show(next) {
        // One that was asked about by hand may have ended before its follower hears of it.
        if (run.progress && hasEnded(run.progress)) return;
        run.progress = next;
        onChange?.(next);
        if (shown.current === run) {
          setProgress(next);
          if (hasEnded(next)) dropBridgeToast(next.requestId);
        } else if (next.state === 'not-sent') {
          // Nothing else speaks of it.
          showErrorToast(t('relay.notSent', 'Nothing was sent'), { description: next.error });
        }
      },
    };
    shown.current = run;
    setTerms(of);
    return run;
  }

  function reset(): void {
    shown.current = undefined;
    setProgress(undefined);
  }

  return {
    progress,
    /** What is sent where, of the one that is shown. */
    terms,
    /** Does nothing while another one is being sent, or is shown on its way. */
    async send(transfer: RelayTransfer): Promise<void> {
      const state = shown.current?.progress?.state;
      if (state === 'sending' || state === 'pending') return;
      const owner = noteOwner();
      const run = begin(transfer.request);
      try {
        await sendOverRelay(transfer, run.show, { keepPresentation });
      } catch (error) {
        // Nothing of this is for whoever has signed in meanwhile.
        if (!owner.isCurrent()) return;
        if (shown.current === run) reset();
        if (isMPCAuthExpiredError(error)) expireMPCSession();
      }
    },
    /** Shows an earlier transfer of this kind that has not ended, if there is one. */
    async resume(isWanted: (transfer: UnsettledTransfer) => boolean): Promise<void> {
      const earlier = await findUnsettled(isWanted).catch(() => undefined);
      if (!earlier || shown.current) return;
      // What can be thrown here means that somebody else has signed in: nothing of this is theirs.
      await followUnsettled(earlier, begin(earlier).show).catch(() => undefined);
    },
    /** Asks Relay once about the one that is shown. False: there was no answer. */
    async check({ requestId, txHashes }: SentRelayOutcome): Promise<boolean> {
      const run = shown.current;
      const answer = await followRelayTransfer({ requestId, txHashes }, { timeoutMs: 0 }).catch(
        () => undefined,
      );
      if (!answer?.status) return false;
      run?.show({ ...answer, isLate: true });
      return true;
    },
    /** Makes room for the next. One that is under way goes on, and is told of by the app's toasts. */
    reset,
  };
}

/** Relay has said its last word. */
const hasEnded = (progress: RelayProgress): progress is SentRelayOutcome =>
  progress.state === 'delivered' || progress.state === 'refunded' || progress.state === 'failed';
