import { noteOwner } from '@/core/session/owner';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { clearBridge, startBridge, updateBridgeStatusForTransaction } from '../bridge/bridgeStatusStore';
import type { SentRelayOutcome } from './relayOutcome';
import type { RelayProgress } from './sendOverRelay';
import { openUnsettledTransfers, type RelayTerms, type TransferLabel } from './unsettledTransfers';

/** Hears of every change, also after the screen has closed. `isShown`: a screen tells the person of it. */
export type HearProgress = (progress: RelayProgress, isShown: boolean) => void;

interface TellerOptions {
  /** What is sent where. */
  terms: RelayTerms;
  /** Relay's name for it, as far as it is known from the start. */
  requestId?: string;
  label?: TransferLabel;
  onChange?: HearProgress;
  /** The shared sheets stay open when the toasts take over. */
  keepPresentation?: boolean;
}

/** By Relay's request id. Each transfer has one teller: the latest that has taken it up. */
const tellers = new Map<string, TransferTeller>();

export const isFollowed = (requestId: string | undefined): boolean =>
  requestId !== undefined && tellers.get(requestId)?.isFollowed === true;

/** Tells the person of one transfer, once: on the screen that shows it, or by the app's toasts when none does. */
export class TransferTeller {
  /** The same at every moment, also between two renders. */
  progress?: RelayProgress;
  isFollowed = true;
  #screen?: (progress: RelayProgress) => void;
  readonly #options: TellerOptions;

  readonly #owner = noteOwner();

  constructor(options: TellerOptions) {
    this.#options = options;
    if (options.requestId) tellers.set(options.requestId, this);
  }

  /** From now on this screen shows it. */
  enter(screen: (progress: RelayProgress) => void): void {
    this.#screen = screen;
  }

  show = (next: RelayProgress): void => {
    // Whoever signs in next hears nothing of it.
    if (!this.#owner.isCurrent()) return;
    const id = nameOf(next) ?? this.#name();
    const other = id === undefined ? undefined : tellers.get(id);
    const isTakenUp = this.#screen !== undefined && id !== this.#name();
    // A screen that was opened while this was still being signed must hear how that went, too.
    if (other && other !== this && !isTakenUp) {
      this.#take(next);
      other.#tell(next, id);
      return;
    }
    if (id) tellers.set(id, this);
    this.#tell(next, id);
  };

  /** False when it was over before. One that was asked about by hand may have ended before its follower hears of it. */
  #take(next: RelayProgress): boolean {
    const before = this.progress;
    if (before && (hasEnded(before) || before.state === 'not-sent')) return false;
    this.progress = next;
    this.#screen?.(next);
    return true;
  }

  #tell(next: RelayProgress, id: string | undefined): void {
    if (!this.#take(next)) return;
    const screen = this.#screen;
    const { terms, onChange } = this.#options;
    if (id && (screen || next.state === 'not-sent')) clearBridge(id);
    onChange?.(next, screen !== undefined);
    if (!screen) this.#tellByToast(next);
    if (!hasEnded(next)) return;
    // A toast is too little for money that is lost: the next screen still says where to ask for it.
    if (!screen && next.state === 'failed') return;
    openUnsettledTransfers()
      .forget(terms, id)
      .catch(() => undefined);
  }

  /** The screen shows something else, or is gone. */
  leave(): void {
    this.#screen = undefined;
    if (this.progress?.state === 'pending' && this.#isTeller()) this.#tellByToast(this.progress);
  }

  /** Nobody asks about it any more until a screen looks for it again: no toast may stay for it. */
  rest(): void {
    this.isFollowed = false;
    const id = this.#name();
    if (id && this.progress?.state === 'pending' && this.#isTeller()) clearBridge(id);
  }

  #name(): string | undefined {
    return nameOf(this.progress) ?? this.#options.requestId;
  }

  #isTeller(): boolean {
    const id = this.#name();
    return this.#owner.isCurrent() && (id === undefined || tellers.get(id) === this);
  }

  #tellByToast(progress: RelayProgress): void {
    if (progress.state === 'sending') return;
    if (progress.state === 'not-sent') {
      // Nothing else speaks of it.
      showErrorToast(t('relay.notSent', 'Nothing was sent'), { description: progress.error });
      return;
    }
    const { requestId: id, status = 'pending' } = progress;
    if (!id) return;
    const isTold = updateBridgeStatusForTransaction(id, status);
    if (isTold || !this.isFollowed || hasEnded(progress)) return;
    const { label, keepPresentation } = this.#options;
    startBridge({ id, status: 'pending', ...label }, { keepPresentation });
  }
}

const nameOf = (progress: RelayProgress | undefined): string | undefined =>
  progress && 'requestId' in progress ? progress.requestId : undefined;

/** Relay has said its last word. */
export const hasEnded = (progress: RelayProgress): progress is SentRelayOutcome =>
  progress.state === 'delivered' || progress.state === 'refunded' || progress.state === 'failed';
