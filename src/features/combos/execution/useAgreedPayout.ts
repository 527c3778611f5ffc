import { useEffect } from 'react';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { hasLeftComboQuote } from '../markets/comboQuote';
import { cutToMillionths } from './millionths';
import { useComboPlacementStore } from './placementStore';

/** The part of a quote that the next one has to keep to. */
const AGREED_PERCENT = 99n;

const leastOf = (payoutUsd: string): string =>
  formatRawAmount((BigInt(cutToMillionths(payoutUsd)) * AGREED_PERCENT) / 100n, 6);

interface Offer {
  /** What is bought or sold, by whom and for how much. With other terms nothing is agreed. */
  terms: string;
  /** What the picks cost together just now, if that is known. */
  price: number | null;
  /** The quote that can be signed now, and what the picks cost when it was asked for. */
  quoted: { payoutUsd: string; price: number | null | undefined } | undefined;
  /** No press runs. */
  isIdle: boolean;
  /** An execution without such a quote is under way. */
  isAwaited: boolean;
}

/**
 * The least that a press accepts, in dollars as exact decimal text: what the screen shows. Quotes hold for seconds, and the next one
 * rarely pays the same to the cent. So what was shown once stays agreed, as long as neither the terms nor the market change.
 */
export function useAgreedPayout({ terms, price, quoted, isIdle, isAwaited }: Offer): string | undefined {
  const agreed = useComboPlacementStore((placement) => placement.agreed);
  const least = quoted && leastOf(quoted.payoutUsd);
  const askedAt = quoted?.price ?? null;
  useEffect(() => {
    if (!isIdle || least === undefined) return;
    useComboPlacementStore.setState({ agreed: { terms, price: askedAt, least } });
  }, [isIdle, terms, askedAt, least]);
  const kept = agreed?.terms === terms && !hasLeftComboQuote(agreed.price, price) ? agreed.least : undefined;
  // While a press runs, its own terms stand, whatever the next quote says.
  return isIdle ? (least ?? (isAwaited ? undefined : kept)) : (kept ?? least);
}
