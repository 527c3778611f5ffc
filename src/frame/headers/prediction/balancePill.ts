import { formatSpendableUsd } from '@/core/figures';

/** Null and undefined: nobody has read it yet. */
export type HeaderBalance = number | string | null | undefined;

export function readBalance(balance: HeaderBalance): number | undefined {
  if (balance === null || balance === undefined) return undefined;
  const amount = typeof balance === 'string' ? Number.parseFloat(balance) : balance;
  return Number.isFinite(amount) ? amount : 0;
}

/** "$1,234.50", as the buy window has it. An unread balance is a dash: "$0.00" would say that the money is gone. */
export const formatHeaderBalance = (balance: HeaderBalance): string =>
  formatSpendableUsd(readBalance(balance));

export interface VenueStanding {
  selectedVenue?: 'polymarket' | 'hyperliquid';
  /** The person's trading account on that venue is set up. */
  isPolymarketReady?: boolean;
  isHyperliquidReady?: boolean;
  /** Its account or its balance. */
  isPolymarketLoading?: boolean;
}

type BalancePillKind = 'loading' | 'enable' | 'hyperliquid' | 'polymarket' | 'enable-polymarket';

export function getBalancePillKind({
  selectedVenue = 'polymarket',
  isPolymarketReady,
  isHyperliquidReady,
  isPolymarketLoading,
}: VenueStanding): BalancePillKind {
  if (selectedVenue === 'polymarket' && isPolymarketLoading && !isPolymarketReady) return 'loading';
  if (!isPolymarketReady && !isHyperliquidReady) return 'enable';
  if (selectedVenue === 'hyperliquid' && isHyperliquidReady) return 'hyperliquid';
  return isPolymarketReady ? 'polymarket' : 'enable-polymarket';
}
