import { useEffect, useRef, useState } from 'react';
import { noteOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { followRelayTransfer } from './followRelayTransfer';
import { createTeller, isBeingTold, tellOn } from './followUnsettled';
import type { SentRelayOutcome } from './relayOutcome';
import { getRelayRequestId } from './relayQuoteSteps';
import { type RelayProgress, type RelayTransfer, sendOverRelay, toProgress } from './sendOverRelay';
import { findTeller, type HearProgress, TransferTeller } from './transferTeller';
import {
  type FoundTransfer,
  isSameTransfer,
  openUnsettledTransfers,
  type RelayTerms,
  type TransferLabel,
  type UnsettledTransfer,
} from './unsettledTransfers';
import { whyNeverPaid } from './whyNeverPaid';

interface Options {
  /** The shared sheets stay open when the app's toasts take over. */
  keepPresentation?: boolean;
}

/** What is sent where, and how it is called. */
interface Subject {
  terms: RelayTerms;
  label?: TransferLabel;
}

/** The transfers of one screen, one at a time: sends them, and shows how the latest goes. */
export function useRelayTransfer({ keepPresentation }: Options = {}) {
  const [progress, setProgress] = useState<RelayProgress>();
  const [shownTransfer, setShownTransfer] = useState<Subject>();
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

  function begin(teller: TransferTeller, subject: Subject, onChange?: HearProgress): void {
    shown.current?.leave(setProgress);
    shown.current = teller;
    teller.enter(setProgress, { onChange, keepPresentation });
    setShownTransfer(subject);
  }

  /** Shows an earlier one, and follows it. */
  function take(one: FoundTransfer, onChange?: HearProgress): void {
    const present = findTeller(one.transfer);
    const teller = present ?? createTeller(one);
    begin(teller, { terms: one.transfer, label: one.transfer.label }, onChange);
    if (present) present.show(toProgress(one.outcome));
    else tellOn(teller, one);
  }

  function reset(): void {
    shown.current?.leave(setProgress);
    shown.current = undefined;
    setProgress(undefined);
  }

  return {
    progress,
    /** What is sent where, of the one that is shown. */
    terms: shownTransfer?.terms,
    label: shownTransfer?.label,
    /** Does nothing while another one is being sent, or is shown on its way. */
    async send(transfer: RelayTransfer, onChange?: HearProgress): Promise<void> {
      const state = shown.current?.progress?.state;
      if (state === 'sending' || state === 'pending') return;
      const owner = noteOwner();
      const { request, label, quote } = transfer;
      const requestId = getRelayRequestId(quote);
      const teller = new TransferTeller({ terms: request, requestId, label });
      begin(teller, { terms: request, label }, onChange);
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
        if (one === first && isOpen.current && !shown.current) {
          take(one, onChange);
          continue;
        }
        // What is lost or came back waits for a screen that has room for it.
        const waits = outcome.state === 'failed' || outcome.state === 'refunded';
        if (!findTeller(transfer) && !waits && !isBeingTold(transfer))
          tellOn(createTeller(one, { onChange, keepPresentation }), one);
      }
    },
    /** Shows this one, however it has ended. */
    async open(transfer: UnsettledTransfer, onChange?: HearProgress): Promise<void> {
      const { requestId, end, originChainId } = transfer;
      const records = openUnsettledTransfers();
      const owner = noteOwner();
      const isSame = (one: UnsettledTransfer) => one.requestId === requestId && isSameTransfer(one, transfer);
      try {
        const [one] = await owner.settle(records.lookUp(isSame));
        if (one && isOpen.current) return take(one, onChange);
        // Support may have found lost money meanwhile.
        const latest = await owner.settle(followRelayTransfer(transfer, { timeoutMs: 0 }));
        const error = await owner.settle(whyNeverPaid({ ...latest, originChainId }));
        const outcome = latest.state === 'pending' && end ? { ...latest, state: end } : latest;
        if (!isOpen.current) return;
        setProgress(error ? { state: 'not-sent', error } : outcome);
        if (error || outcome.state === 'delivered' || outcome.state === 'refunded')
          await records.forget(transfer, requestId);
      } catch {
        // It is shown as the record has it.
      }
    },
    /** Asks Relay once about the one that is shown. False: there was no answer. */
    async check(sent: SentRelayOutcome): Promise<boolean> {
      const teller = shown.current;
      if (!shownTransfer) return false;
      const answer = await openUnsettledTransfers()
        .settle(shownTransfer.terms, sent, { timeoutMs: 0 })
        .catch(() => undefined);
      if (!answer || (answer.state !== 'not-sent' && !answer.status)) return false;
      teller?.show({ ...answer, isLate: true });
      return true;
    },
    /** Makes room for the next. One that is under way goes on, and is told of by the app's toasts. */
    reset,
  };
}
