import type { ShareCardModel } from '../cards/shareCard';

/** What every layout of a card is drawn from. */
export interface CardLayoutProps {
  /** With its prices, round and game filled in, and without what its owner hides. */
  card: ShareCardModel;
  /** Drawn as a code to scan. */
  shareUrl?: string;
  username?: string;
  avatarUrl?: string;
  referralCode?: string;
  /** The share of the fees that comes back to whoever trades with the code, as a fraction. */
  cashbackRate?: number;
  /** What a record says then is chosen anew. */
  hideSensitive?: boolean;
}
