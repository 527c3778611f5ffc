import type { UpOrDownSide } from '@/core/rounds/round';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** How the trade bar writes money. */

export const formatShares = (shares: number): string =>
  formatNumber(shares, { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "$1,234.50" */
export const tradeUsd = (amount: number): string => `$${formatShares(amount)}`;

/** "53.5¢" */
export const tradeCents = (price: number): string =>
  `${formatNumber(price * 100, { maximumFractionDigits: 2 })}¢`;

/** "+$3.50" */
export const tradeSignedUsd = (amount: number): string =>
  `${amount >= 0 ? '+' : '−'}${tradeUsd(Math.abs(amount))}`;

export const getSideLabel = (side: UpOrDownSide): string =>
  side === 'UP' ? t('upOrDown.side.up', 'Up') : t('upOrDown.side.down', 'Down');

/** "UP", as a mark beside figures. */
export const getSideMark = (side: UpOrDownSide): string => getSideLabel(side).toUpperCase();
