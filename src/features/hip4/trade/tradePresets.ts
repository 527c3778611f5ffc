/*
 * Builds the shortcut keys above the keypad for a buy amount, a sale amount and a limit price.
 * Each key writes into the shared inputs, and one without a usable value gets no `onPress`.
 */
import { shareOfBalance } from '@/ui/keyboard/amountKeys';
import type { KeyboardPreset } from '@/ui/keyboard/NumberKeyboardActions';
import { t } from '@/ui/language';
import type { Hip4Inputs } from './useHip4Inputs';

const AMOUNT_STEPS = [1, 10, 25, 100];
const SHARE_PERCENTS = [25, 50, 75, 100];
const CENT = 1_000_000n;
const DOLLAR = 100_000_000n;

const most = () => t('trade.presets.max', 'Max');

/** `largest` is in dollars; empty while it is not known. */
export const getBuyPresets = (inputs: Hip4Inputs, largest: string): KeyboardPreset[] => [
  ...AMOUNT_STEPS.map((step) => ({
    label: `+$${step}`,
    // An empty entry counts as 0. Rounding to cents removes floating-point remainders, and the
    // outer `Number` drops trailing zeros: 4.5 + 10 gives '14.5' and not '14.50'.
    onPress: () => inputs.setAmountInput(String(Number((Number(inputs.amountInput) + step).toFixed(2)))),
  })),
  { label: most(), onPress: largest ? () => inputs.setAmountInput(largest) : undefined },
];

/** `shares` are all that can be sold. */
export const getSalePresets = (inputs: Hip4Inputs, shares: string): KeyboardPreset[] =>
  SHARE_PERCENTS.map((percent) => ({
    label: percent === 100 ? most() : `${percent}%`,
    onPress: shares === '0' ? undefined : () => inputs.setAmountInput(shareOfBalance(shares, percent, 0)),
  }));

/** One cent down and up, and the prices of the book. */
export function getLimitPresets(inputs: Hip4Inputs, bid?: bigint, ask?: bigint): KeyboardPreset[] {
  const { limitPrice, setLimitPrice } = inputs;
  // A missing price defaults to zero, which falls outside the open range from 0 to 1 dollar and
  // leaves the key without an action.
  const preset = (label: string, price = 0n): KeyboardPreset => ({
    label,
    onPress: price > 0n && price < DOLLAR ? () => setLimitPrice(price) : undefined,
  });
  // With no limit entered, one cent less is negative and one cent more is withheld, so neither key
  // acts. The middle needs both prices: 0.47 and 0.48 give 0.475.
  return [
    preset('−1¢', limitPrice - CENT),
    preset(t('trade.limit.bid', 'Bid'), bid),
    preset(t('trade.limit.mid', 'Mid'), bid && ask && (bid + ask) / 2n),
    preset(t('trade.limit.ask', 'Ask'), ask),
    preset('+1¢', limitPrice > 0n ? limitPrice + CENT : undefined),
  ];
}
