import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import {
  clearBridge,
  startBridge,
  untilBridgeTold,
  updateBridgeStatusForTransaction,
} from '../bridge/bridgeStatusStore';
import { openTransferReceipt } from './openTransferReceipt';
import type { SentRelayOutcome } from './relayOutcome';
import type { RelayProgress } from './sendOverRelay';
import {
  isSameTransfer,
  nameTerms,
  openUnsettledTransfers,
  type RelayTerms,
  type TransferLabel,
} from './unsettledTransfers';

/** Hears of every change, also after the screen has closed. `isShown`: a screen tells the person of it. */
export type HearProgress = (progress: RelayProgress, isShown: boolean) => void;

/** Undefined: there is nothing to show any more. */
type TellScreen = (progress: RelayProgress | undefined) => void;

export interface TellerOptions {
  /** What is sent where. */
  terms: RelayTerms;
  /** Relay's name for it, as far as it is known from the start. */
  requestId?: string;
  label?: TransferLabel;
  onChange?: HearProgress;
  /** The shared sheets stay open when the toasts take over. */
  keepPresentation?: boolean;
}

/** Those for whom somebody in this run of the app sends a transfer, or asks how it goes; the latest last. */
const following = new Set<TransferTeller>();

/** By terms. Of two who follow the same transfer, only the latest to have taken it up tells the person. */
const inCharge = new Map<string, TransferTeller>();

/** Who sends this transfer at the moment, or follows it. By its terms: Relay's name for it may still change. */
export const findTeller = (terms: RelayTerms): TransferTeller | undefined =>
  [...following].reverse().find((teller) => teller.isAbout(terms));

/** Tells the person of one transfer, once: on the screen that shows it, or by the app's toasts when none does. */
export class TransferTeller {
  /** The same at every moment, also between two renders. */
  progress?: RelayProgress;
  #screen?: TellScreen;
  #hasLeft = false;
  /** Relay's latest name for it. */
  #id?: string;
  #options: TellerOptions;

  readonly #owner = noteOwner();

  constructor(options: TellerOptions) {
    this.#options = options;
    this.#id = options.requestId;
    following.add(this);
  }

  /** One that is over may be followed by another like it. */
  isAbout(terms: RelayTerms): boolean {
    const { progress } = this;
    const isOver = progress !== undefined && (hasEnded(progress) || progress.state === 'not-sent');
    return !isOver && this.#owner.isCurrent() && isSameTransfer(this.#options.terms, terms);
  }

  /** From now on this screen shows it. One that takes it over from another has its own listener. */
  enter(screen: TellScreen, options?: Pick<TellerOptions, 'onChange' | 'keepPresentation'>): void {
    this.#screen = screen;
    this.#options = { ...this.#options, ...options };
  }

  show = (next: RelayProgress): void => {
    // Whoever signs in next hears nothing of it.
    if (!this.#owner.isCurrent() || !this.#take(next)) return;
    if (!this.#hasLeft && next.state !== 'sending' && next.state !== 'not-sent') {
      this.#hasLeft = true;
      inCharge.set(nameTerms(this.#options.terms), this);
    }
    if (this.#isInCharge()) this.#tell(next);
  };

  /** False when it was over before. One that was asked about by hand may have ended before its follower hears of it. */
  #take(next: RelayProgress): boolean {
    const before = this.progress;
    if (before && (hasEnded(before) || before.state === 'not-sent')) return false;
    this.progress = next;
    if ('requestId' in next) this.#rename(next.requestId);
    this.#screen?.(next);
    return true;
  }

  /** Nothing would ever end a toast that goes by the name before. */
  #rename(id: string | undefined): void {
    if (id && this.#id && id !== this.#id) clearBridge(this.#id);
    this.#id = id;
  }

  #tell(next: RelayProgress): void {
    const screen = this.#screen;
    const { onChange } = this.#options;
    const id = this.#id;
    if (id && (screen || next.state === 'not-sent')) clearBridge(id);
    onChange?.(next, screen !== undefined);
    if (!screen) this.#tellByToast(next);
    if (hasEnded(next)) void this.#closeRecord(next);
  }

  async #closeRecord({ state, requestId }: SentRelayOutcome): Promise<void> {
    const { terms } = this.#options;
    const { forget, note } = openUnsettledTransfers();
    const isShown = this.#screen !== undefined;
    const end = findMishap(state);
    // The portfolio says so from now on.
    if (end) await note(terms, requestId, { end }).catch(() => undefined);
    if (requestId) await untilBridgeTold(requestId);
    // Whoever has taken it up since, and may not know how it ended, tells of it.
    if (!this.#isInCharge()) return;
    const isOver = !end || (end === 'refunded' && isShown);
    // A toast is too little for money that is lost: the next screen still says where to ask for it.
    const news = end === 'failed' && !isShown ? { isTold: true } : { isClosed: true };
    await (isOver ? forget(terms, requestId) : note(terms, requestId, news)).catch(() => undefined);
  }

  /** The screen shows something else, or is gone. Another one may have taken this over before. */
  leave(screen: TellScreen): void {
    if (this.#screen !== screen) return;
    this.#screen = undefined;
    if (this.progress?.state === 'pending' && this.#isInCharge()) this.#tellByToast(this.progress);
  }

  /** Nothing was sent, and there is nothing to tell. */
  clear(): void {
    this.progress = undefined;
    this.#screen?.(undefined);
  }

  /** Nobody asks about it any more until somebody looks for it again: no toast may stay for it. */
  rest(): void {
    following.delete(this);
    const id = this.#id;
    if (id && this.progress?.state === 'pending' && this.#isInCharge()) clearBridge(id);
  }

  #isInCharge(): boolean {
    return (
      this.#owner.isCurrent() && (!this.#hasLeft || inCharge.get(nameTerms(this.#options.terms)) === this)
    );
  }

  #openReceipt = (): void => {
    const { progress } = this;
    if (!progress || progress.state === 'sending' || progress.state === 'not-sent') return;
    const { terms, label } = this.#options;
    const { state, requestId, txHashes, startedAt = serverNow() } = progress;
    const end = findMishap(state);
    openTransferReceipt({ ...terms, label, requestId, txHashes: [...txHashes], startedAt, end });
  };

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
    if (isTold || !(following.has(this) || hasEnded(progress))) return;
    const { label, keepPresentation } = this.#options;
    const bridge = { id, status: hasEnded(progress) ? status : 'pending', ...label };
    startBridge({ ...bridge, openReceipt: this.#openReceipt }, { keepPresentation });
  }
}

const findMishap = (state: SentRelayOutcome['state']) =>
  state === 'refunded' || state === 'failed' ? state : undefined;

/** Relay has said its last word. */
export const hasEnded = (progress: RelayProgress): progress is SentRelayOutcome =>
  progress.state === 'delivered' || progress.state === 'refunded' || progress.state === 'failed';
