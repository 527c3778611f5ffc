import { getPriceRange, getTickSizePrecision, roundToTickSize } from '@/core/chains/venue/polymarket';
import { formatExactCents } from '@/core/figures';
import { clamp } from '@/core/markets/numbers';
import { appendKeypadKey } from '@/ui/keyboard/keypad';
import type { KeyboardPreset } from '@/ui/keyboard/NumberKeyboardActions';
import { useTranslation } from '@/ui/language';
import { type KeypadText, useKeypadText } from './useKeypadText';
import type { TradeBook } from './useTradeBook';

/** The nearest price that the market takes. */
export function fitPrice(price: number, tickSize: number): number {
  const { min, max } = getPriceRange(tickSize);
  return roundToTickSize(clamp(price, min, max), tickSize);
}

/** After one digit, a point says that it was meant as cents: "2.6" is 0.026, and not ten times as much. */
const ONE_DIGIT = /^0\.(?=[1-9]$)/;

/** A price is always below a dollar, so "6", "2" is 0.62 without the "0." before it. */
export function typePriceKey(current: string, key: string, maxDecimals: number): string {
  if (key === '.' && maxDecimals > 1 && ONE_DIGIT.test(current)) return current.replace(ONE_DIGIT, '0.0');
  const startsFraction = key !== '.' && (current === '0' || (current === '' && key !== '0'));
  return appendKeypadKey(startsFraction ? '0.' : current, key, maxDecimals);
}

export interface LimitPrice extends Omit<KeypadText, 'suggest'> {
  /** What is shown in totals and sent: on the tick grid and in range. 0 while no price has been entered. */
  price: number;
  /** One tick down and up, and the prices of the book. */
  presets: KeyboardPreset[];
  /** Fills an empty text, once: a limit does not follow the market. */
  suggest(price: number | undefined): void;
}

/** The price of a limit order, typed in dollars ("0.62"). */
export function useLimitPrice({ tickSize, bestBid, bestAsk }: TradeBook, initialPrice?: number): LimitPrice {
  const { t } = useTranslation();
  const decimals = getTickSizePrecision(tickSize);
  const input = useKeypadText(initialPrice ? writePrice(initialPrice) : '', decimals, typePriceKey);
  const typed = Number(input.text);
  const price = typed > 0 && typed < 1 ? fitPrice(typed, tickSize) : 0;

  const write = (wanted: number) => writePrice(fitPrice(wanted, tickSize));
  const preset = (label: string, target: number | undefined): KeyboardPreset => ({
    label,
    onPress: target === undefined ? undefined : () => input.set(write(target)),
  });
  const tick = formatExactCents(tickSize);
  return {
    ...input,
    price,
    presets: [
      preset(`−${tick}`, price ? price - tickSize : undefined),
      preset(t('trade.limit.bid', 'Bid'), bestBid),
      preset(t('trade.limit.mid', 'Mid'), bestBid && bestAsk && (bestBid + bestAsk) / 2),
      preset(t('trade.limit.ask', 'Ask'), bestAsk),
      preset(`+${tick}`, price ? price + tickSize : undefined),
    ],
    suggest(suggested) {
      if (input.text === '' && suggested) input.suggest(write(suggested));
    },
  };
}

/** Two decimals at least: "0.50", "0.625". */
const writePrice = (price: number): string => price.toFixed(4).replace(/0{1,2}$/, '');
