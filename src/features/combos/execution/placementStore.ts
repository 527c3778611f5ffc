import { createPersonStore } from '@/core/stores/createStore';
import type { ComboSigner } from './comboSigner';

/** "signing" also stands for finding the wallet that signs. */
export type ComboPhase = 'idle' | 'signing' | 'requesting' | 'submitting' | 'canceling';

/** How the last execution has ended. */
interface ComboEnding {
  executionId: string;
  isConfirmed: boolean;
  /** What it was asked for. */
  stake: string | null;
  /** What it pays if every pick wins, as far as that was said. In dollars. */
  payout: string | undefined;
  pickCount: number;
  /** Who paid, or would have; null for the managed account. */
  linkedAccountId: string | null;
}

/** What was shown as to be signed, and still holds once its quote has run out. */
interface AgreedPayout {
  /** What it was shown for. */
  terms: string;
  /** What the picks cost together then, if that was known. */
  price: number | null;
  /** Dollars as exact decimal text. */
  least: string;
}

interface Placement {
  phase: ComboPhase;
  /** Why the last attempt failed, for people. */
  lastError: string | null;
  /** Kept between the request for a quote and its signature, so that the wallet is asked for once. */
  signer: ComboSigner | null;
  ending: ComboEnding | null;
  agreed: AgreedPayout | null;
}

/** The placement that runs, wherever the review was opened. Closing the review does not stop it. */
export const useComboPlacementStore = createPersonStore<Placement>(() => ({
  phase: 'idle',
  lastError: null,
  signer: null,
  ending: null,
  agreed: null,
}));
