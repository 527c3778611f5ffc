import { t } from '@/ui/language';
import type { UpOrDownSide } from '../../catalog/round';

/** How the trade bar writes money. */

const figures = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
const cents = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });

/** "$1,234.50" */
export const tradeUsd = (amount: number): string => `$${figures.format(amount)}`;

/** "53.5¢" */
export const tradeCents = (price: number): string => `${cents.format(price * 100)}¢`;

/** "+$3.50" */
export const tradeSignedUsd = (amount: number): string =>
  `${amount >= 0 ? '+' : '−'}${tradeUsd(Math.abs(amount))}`;

export const formatShares = (shares: number): string => figures.format(shares);

export const getSideLabel = (side: UpOrDownSide): string =>
  side === 'UP' ? t('upOrDown.side.up', 'Up') : t('upOrDown.side.down', 'Down');

/** "UP", as a mark beside figures. */
export const getSideMark = (side: UpOrDownSide): string => getSideLabel(side).toUpperCase();
