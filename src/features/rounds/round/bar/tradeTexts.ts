import { formatExactCents, formatUsd, withPlus } from '@/core/figures';
import type { UpOrDownSide } from '@/core/rounds/round';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** How the trade bar writes money. */

export const tradeShares = (shares: number): string =>
  formatNumber(shares, { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "$1,234.50" */
export const tradeUsd = formatUsd;

/** "53.5¢" */
export const tradeCents = formatExactCents;

/** "+$3.50" */
export const tradeSignedUsd = (amount: number): string => withPlus(formatUsd(amount));

export const getSideLabel = (side: UpOrDownSide): string =>
  side === 'UP' ? t('upOrDown.side.up', 'Up') : t('upOrDown.side.down', 'Down');

/** "UP", as a mark beside figures. */
export const getSideMark = (side: UpOrDownSide): string => getSideLabel(side).toUpperCase();
