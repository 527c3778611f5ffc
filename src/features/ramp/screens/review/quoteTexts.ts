import { formatNumber } from '@/platform/formats';
import { getComparableFees } from '../../quotes/quoteChecks';
import type { RampMoney, RampQuote, RampQuoteBreakdown } from '../../quotes/rampQuote';
import { formatRampAssetSymbol, formatRampMoney } from '../../rampTexts';

const ASSET_DIGITS = 8;

/** Money of the quote's own currency as money, anything else as an asset: "$1.50" and "0.5 USDC". */
export function formatQuoteAmount(
  { amount, currency }: RampMoney,
  { fiatCurrency }: Pick<RampQuote, 'fiatCurrency'>,
  language: string,
): string {
  const code = currency.trim().toUpperCase();
  if (code === fiatCurrency.trim().toUpperCase()) {
    return formatRampMoney(amount, code, language, { currencyDisplay: code === 'USD' ? 'symbol' : 'code' });
  }
  const value = Number(amount);
  const text = Number.isFinite(value) ? formatNumber(value, { maximumFractionDigits: ASSET_DIGITS }) : amount;
  return `${text} ${formatRampAssetSymbol(currency)}`;
}

/** "1 SOL = $152.30". A rate below a cent keeps its digits. */
export function formatQuoteRate(
  { base, quote: price }: NonNullable<RampQuoteBreakdown['rate']>,
  quote: Pick<RampQuote, 'fiatCurrency'>,
  language: string,
): string {
  const isTiny = Math.abs(Number(price.amount)) < 0.01;
  const right = isTiny
    ? formatRampMoney(price.amount, price.currency, language, { maximumFractionDigits: ASSET_DIGITS })
    : formatQuoteAmount(price, quote, language);
  return `${formatQuoteAmount(base, quote, language)} = ${right}`;
}

/** What all fees come to, as the provider says or as its list adds up. */
export function getTotalFees(quote: RampQuote): RampMoney | undefined {
  const { totalFees, pay, fees = [] } = quote.breakdown ?? {};
  if (totalFees?.amount.trim()) return totalFees;
  const sum = fees.length > 0 ? getComparableFees(quote) : undefined;
  return sum && pay ? { amount: sum.toFixed(), currency: pay.currency } : undefined;
}
