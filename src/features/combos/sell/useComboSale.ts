import { useEffect } from 'react';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { useComboAccount } from '../execution/comboAccount';
import { getShownStatus, SIGNABLE_STATUSES } from '../execution/comboExecution';
import { cutToMillionths } from '../execution/millionths';
import type { ComboPhase } from '../execution/placementStore';
import { useIsTooOld } from '../execution/useIsTooOld';
import { useRenewal } from '../execution/useRenewal';
import { combinePrices, hasLeftComboQuote } from '../markets/comboQuote';
import { useComboSaleStore } from './comboSales';
import { getSaleKey } from './openComboSale';
import { confirmComboSale, type SoldCombo } from './sellCombo';
import { useFollowedSale } from './useFollowedSale';
import { useLegPrices } from './useLegPrices';

export interface ComboSaleProgress {
  /** Decimal text: what is sold, or what the pending quote was asked for. */
  shares: string;
  phase: ComboPhase;
  /** What a share is worth just now by the odds of its picks; null until that is known. */
  price: number | null;
  /**
   * Undefined before the first confirmation. "acceptance_unknown" while nobody knows where the sale stands, and
   * "quote_expired" for a quote that a press renews.
   */
  status: string | undefined;
  /** What the next confirmation sells for, in dollars as exact decimal text. */
  proceeds: string | undefined;
  /** When those proceeds are no longer offered. */
  expiresAt: string | undefined;
  problem: string | undefined;
  canConfirm: boolean;
  confirm(): Promise<void>;
}

/** The sale of one combo, by the account that holds it. */
export function useComboSale(sale: SoldCombo): ComboSaleProgress {
  const saleKey = getSaleKey(sale);
  const phase = useComboSaleStore((sales) => sales.phase);
  const problem = useComboSaleStore((sales) => sales.problem);
  const account = useComboAccount(sale.linkedAccountId ?? null);
  const { pending, execution } = useFollowedSale(saleKey);
  const isSignable = SIGNABLE_STATUSES.has(execution?.status ?? '');
  const isTooOld = useIsTooOld(execution);
  const chance = combinePrices(useLegPrices(sale.legs ?? []));
  const price = sale.comboSide === 'NO' && chance !== null ? 1 - chance : chance;
  // Nobody signs a sum that the sheet cannot name.
  const isLeft = isSignable && hasLeftComboQuote(pending?.price, price);
  const needsFreshQuote = isTooOld || isLeft || (isSignable && !execution?.payoutUsd);
  const canConfirm = phase === 'idle' && (!pending || isSignable || isTooOld);

  const press = { sale, account, shown: execution, price };
  useRenewal(isLeft ? execution?.executionId : undefined, () => {
    if (canConfirm) void confirmComboSale({ ...press, needsFreshQuote: true });
  });

  // Whoever closes the sheet has read it.
  useEffect(() => () => void useComboSaleStore.setState({ problem: null }), []);

  return {
    shares: formatRawAmount(pending?.shares ?? cutToMillionths(sale.sharesBalance), 6),
    phase,
    price,
    status: pending && getShownStatus(execution, needsFreshQuote),
    proceeds: needsFreshQuote ? undefined : execution?.payoutUsd,
    expiresAt: needsFreshQuote ? undefined : execution?.quote?.expiresAt,
    problem: problem?.saleKey === saleKey ? problem.message : undefined,
    canConfirm,
    async confirm() {
      if (canConfirm) await confirmComboSale({ ...press, needsFreshQuote });
    },
  };
}
