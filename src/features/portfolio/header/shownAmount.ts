import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatUsd, MISSING } from '@/core/figures';
import type { PortfolioDataStatus } from './headerRecords';

/** An amount that is still to be read is a dash: "$0.00" would say that the money is gone. */
export const isAmountKnown = (status: PortfolioDataStatus): boolean =>
  status !== 'loading' && status !== 'unavailable';

export const maskUsd = (amount: number | undefined, isHidden: boolean): string =>
  isHidden ? HIDDEN : formatUsd(amount);

export const getAmountText = (amount: number, status: PortfolioDataStatus, isHidden: boolean): string =>
  isAmountKnown(status) ? maskUsd(amount, isHidden) : MISSING;
