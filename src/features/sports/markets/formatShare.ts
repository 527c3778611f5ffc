import { MISSING } from '@/core/markets/texts/priceTexts';

/** "42%", as a market's list of prices has it. */
export const formatShare = (price: number | undefined): string =>
  price === undefined ? MISSING : `${Math.round(price * 100)}%`;
