import { useEffect, useRef, useState } from 'react';
import { noteOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { createTeller, isBeingTold, tellOn } from './followUnsettled';
import type { SentRelayOutcome } from './relayOutcome';
import { getRelayRequestId } from './relayQuoteSteps';
import { type RelayProgress, type RelayTransfer, sendOverRelay, toProgress } from './sendOverRelay';
import { findTeller, type HearProgress, TransferTeller } from './transferTeller';
import { openUnsettledTransfers, type RelayTerms, type UnsettledTransfer } from './unsettledTransfers';

interface Options {
  /** The shared sheets stay open when the app's toasts take over. */
  keepPresentation?: boolean;
}

/** The transfers of one screen, one at a time: sends them, and shows how the latest goes. */
export function useRelayTransfer({ keepPresentation }: Options = {}) {
  const [progress, setProgress] = useState<RelayProgress>();
  const [terms, setTerms] = useState<RelayTerms>();
  const shown = useRef<TransferTeller>(undefined);
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      shown.current?.leave(setProgress);
      shown.current = undefined;
    };
  }, []);

  function begin(teller: TransferTeller, of: RelayTerms, onChange?: HearProgress): void {
    shown.current?.leave(setProgress);
    shown.current = teller;
    teller.enter(setProgress, { onChange, keepPresentation });
    setTerms(of);
  }

  function reset(): void {
    shown.current?.leave(setProgress);
    shown.current = undefined;
    setProgress(undefined);
  }

  return {
    progress,
    /** What is sent where, of the one that is shown. */
    terms,
    /** Does nothing while another one is being sent, or is shown on its way. */
    async send(transfer: RelayTransfer, onChange?: HearProgress): Promise<void> {
      const state = shown.current?.progress?.state;
      if (state === 'sending' || state === 'pending') return;
      const owner = noteOwner();
      const { request, label, quote } = transfer;
      const requestId = getRelayRequestId(quote);
      const teller = new TransferTeller({ terms: request, requestId, label });
      begin(teller, request, onChange);
      try {
        await sendOverRelay(transfer, teller.show);
      } catch (error) {
        // Nothing of this is for whoever has signed in meanwhile.
        if (!owner.isCurrent()) return;
        teller.clear();
        if (isMPCAuthExpiredError(error)) expireMPCSession();
      } finally {
        teller.rest();
      }
    },
    /**
     * Looks for earlier transfers of this kind whose end the person has not heard of. Shows one of them, if nothing else is
     * shown: one that went wrong before one that is on its way, or is being signed. The others are followed, too, and told
     * of by toasts.
     */
    async resume(isWanted: (transfer: UnsettledTransfer) => boolean, onChange?: HearProgress): Promise<void> {
      const found = await noteOwner()
        .settle(openUnsettledTransfers().lookUp(isWanted))
        .catch(() => []);
      const untold = found.filter(({ outcome }) => outcome.state !== 'delivered');
      const first = untold.find(({ outcome }) => outcome.state !== 'pending') ?? untold.at(-1);
      for (const one of found) {
        const { transfer, outcome } = one;
        const present = findTeller(transfer);
        if (one === first && isOpen.current && !shown.current) {
          const teller = present ?? createTeller(one);
          begin(teller, transfer, onChange);
          if (present) present.show(toProgress(outcome));
          else tellOn(teller, one);
          continue;
        }
        // What is lost or came back waits for a screen that has room for it.
        const waits = outcome.state === 'failed' || outcome.state === 'refunded';
        if (!present && !waits && !isBeingTold(transfer))
          tellOn(createTeller(one, { onChange, keepPresentation }), one);
      }
    },
    /** Asks Relay once about the one that is shown. False: there was no answer. */
    async check(sent: SentRelayOutcome): Promise<boolean> {
      const teller = shown.current;
      if (!terms) return false;
      const answer = await openUnsettledTransfers()
        .settle(terms, sent, { timeoutMs: 0 })
        .catch(() => undefined);
      if (!answer || (answer.state !== 'not-sent' && !answer.status)) return false;
      teller?.show({ ...answer, isLate: true });
      return true;
    },
    /** Makes room for the next. One that is under way goes on, and is told of by the app's toasts. */
    reset,
  };
}
