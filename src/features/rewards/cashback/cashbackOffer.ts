import * as v from 'valibot';
import { AnyText, KnownFigure, maybe } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

const Name = maybe(v.string());

const Offer = v.looseObject({
  /** "eligible", "processing", "claimed", "expired" or "ineligible"; one that is new here still has its place. */
  state: v.string(),
  amountUsd: KnownFigure,
  title: AnyText,
  message: AnyText,
  /** Where the treasury pays to. */
  wallet: Name,
  /** The last moment for a claim. */
  expiresAt: Name,
  payout: maybe(v.looseObject({ status: Name, completedAt: Name, txHash: Name })),
});
/** USDC that the treasury offers to one trader. */
export type TraderCashbackOffer = v.InferOutput<typeof Offer>;

export const TraderCashbackAnswer = v.looseObject({ offer: v.nullish(Offer) });
export type TraderCashbackAnswer = v.InferOutput<typeof TraderCashbackAnswer>;

const SHOWN_AFTER_DELIVERY_MS = 7 * 86_400_000;

/** "$25.00" */
export const formatCashbackAmount = (amountUsd: number): string =>
  formatNumber(Math.max(0, amountUsd), { style: 'currency', currency: 'USD' });

export function shortenCashbackWallet(address: string | null | undefined): string {
  if (!address) return t('cashback.wallet.missing', 'Wallet unavailable');
  return address.length <= 14 ? address : `${address.slice(0, 6)}…${address.slice(-6)}`;
}

/** A delivered cashback is shown for another week. */
export function shouldShowCashbackEntry(
  offer: TraderCashbackOffer | null | undefined,
  now = serverNow(),
): boolean {
  if (!offer || offer.state === 'ineligible' || offer.state === 'expired') return false;
  if (offer.state !== 'claimed') return true;
  const deliveredAt = Date.parse(offer.payout?.completedAt ?? '');
  return Number.isNaN(deliveredAt) || deliveredAt >= now - SHOWN_AFTER_DELIVERY_MS;
}

export interface CashbackStatusCopy {
  eyebrow: string;
  title: string;
  body: string;
  /** On the button. */
  action: string;
}

/** What the page says of the offer; nothing for a state that is new here. */
export function getCashbackStatusCopy(offer: TraderCashbackOffer): CashbackStatusCopy | undefined {
  const back = t('cashback.back', 'Back to Rewards');
  switch (offer.state) {
    case 'eligible':
      return {
        eyebrow: t('cashback.eligible.eyebrow', 'PRIVATE REWARD'),
        title: offer.title,
        body: offer.message,
        action: t('cashback.eligible.action', 'Claim USDC'),
      };
    case 'processing':
      return {
        eyebrow: t('cashback.processing.eyebrow', 'TRANSFER IN PROGRESS'),
        title: t('cashback.processing.title', 'Your cashback is on the way'),
        body:
          offer.payout?.status === 'failed'
            ? t(
                'cashback.processing.delayed',
                'The transfer is taking longer than expected. Your reward is reserved while we verify it.',
              )
            : t('cashback.processing.body', 'We’re sending USDC from the Nuvra treasury to your wallet.'),
        action: t('cashback.processing.action', 'Verifying transfer…'),
      };
    case 'claimed':
      return {
        eyebrow: t('cashback.claimed.eyebrow', 'CLAIMED'),
        title: t('cashback.claimed.title', 'Cashback delivered'),
        body: t(
          'cashback.claimed.body',
          'Thanks for being one of our top traders. Your USDC has been sent to your wallet.',
        ),
        action: offer.payout?.txHash ? t('cashback.claimed.action', 'View transaction') : back,
      };
    case 'expired':
      return {
        eyebrow: t('cashback.expired.eyebrow', 'OFFER ENDED'),
        title: t('cashback.expired.title', 'This reward has expired'),
        body: t('cashback.expired.body', 'This private cashback window is no longer active.'),
        action: back,
      };
    case 'ineligible':
      return {
        eyebrow: t('cashback.ineligible.eyebrow', 'TRADER CASHBACK'),
        title: t('cashback.ineligible.title', 'No cashback to claim yet'),
        body: t(
          'cashback.ineligible.body',
          'Eligible trader rewards will appear here when they’re available.',
        ),
        action: back,
      };
    default:
      return undefined;
  }
}
