import { useEffect } from 'react';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { useComboAccount } from '../execution/comboAccount';
import {
  getShownStatus,
  LOCKED_AFTER_SUBMIT_STATUSES,
  SIGNABLE_STATUSES,
  UNFILLED_TERMINAL_STATUSES,
} from '../execution/comboExecution';
import { cutToMillionths } from '../execution/millionths';
import type { ComboPhase } from '../execution/placementStore';
import { useAgreedPayout } from '../execution/useAgreedPayout';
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
   * "quote_expired" where a press asks for another quote and signs none.
   */
  status: string | undefined;
  /** In dollars as exact decimal text. */
  proceeds: string | undefined;
  /** The next confirmation sells for whatever brings as much, and maybe a little more. Otherwise it is being sold for that. */
  areLeastProceeds: boolean;
  /** When the quote runs out that can be signed now. */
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
  const soldShares = pending?.shares ?? cutToMillionths(sale.sharesBalance);
  const hasEnded = UNFILLED_TERMINAL_STATUSES.has(execution?.status ?? '');
  const agreed = useAgreedPayout({
    terms: [saleKey, soldShares].join(),
    price,
    quoted:
      isSignable && !needsFreshQuote && execution?.payoutUsd
        ? { payoutUsd: execution.payoutUsd, price: pending?.price }
        : undefined,
    isIdle: phase === 'idle',
    isAwaited: pending !== undefined && !isSignable && !hasEnded,
  });
  const least = LOCKED_AFTER_SUBMIT_STATUSES.has(execution?.status ?? '') ? undefined : agreed;
  // A quote that has run out is as good as ready: a press takes the next one.
  const renewed = least && (phase === 'idle' ? 'quote_ready' : 'requesting_quote');

  const press = { sale, account, shown: execution, price };
  useRenewal(isLeft ? execution?.executionId : undefined, () => {
    if (canConfirm) void confirmComboSale({ ...press, needsFreshQuote: true });
  });

  // Whoever closes the sheet has read it.
  useEffect(() => () => void useComboSaleStore.setState({ problem: null }), []);

  return {
    shares: formatRawAmount(soldShares, 6),
    phase,
    price,
    status: pending && !hasEnded ? getShownStatus(execution, needsFreshQuote && !least) : renewed,
    proceeds: least ?? (needsFreshQuote ? undefined : execution?.payoutUsd),
    areLeastProceeds: least !== undefined,
    expiresAt: needsFreshQuote ? undefined : execution?.quote?.expiresAt,
    problem: problem?.saleKey === saleKey ? problem.message : undefined,
    canConfirm,
    async confirm() {
      if (canConfirm) await confirmComboSale({ ...press, needsFreshQuote, agreed: least });
    },
  };
}
