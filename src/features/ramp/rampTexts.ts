import { roundToCents } from '@/core/cents';
import { formatNumber } from '@/platform/formats';

/** How the ramp writes money, assets and networks. */

const RTL_LANGUAGES = new Set(['ar', 'fa', 'he', 'ur']);

export const isRampRtlLocale = (locale: string | null | undefined): boolean =>
  RTL_LANGUAGES.has((locale ?? '').split(/[-_]/)[0]?.toLowerCase() ?? '');

interface RampMoneyOptions {
  minimumFractionDigits?: number;
  maximumFractionDigits?: number;
  /** "code" unless told otherwise: several currencies are dollars. */
  currencyDisplay?: 'code' | 'symbol' | 'narrowSymbol' | 'name';
  /** Keeps the amount's own order inside a right-to-left sentence. On unless switched off. */
  isolateForRtl?: boolean;
}

/** "$12.50", "EUR 12.50": in the app's one way to write numbers, whatever the language. */
export function formatRampMoney(
  amount: number | string | null | undefined,
  currency: string,
  locale = 'en-US',
  options: RampMoneyOptions = {},
): string {
  const { currencyDisplay = 'code', isolateForRtl = true, ...digits } = options;
  const text = writeMoney(amount ?? '', currency.trim().toUpperCase(), currencyDisplay, digits);
  return isolateForRtl && isRampRtlLocale(locale) ? `\u2068${text}\u2069` : text;
}

type FractionDigits = Pick<RampMoneyOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;

function writeMoney(
  amount: number | string,
  code: string,
  currencyDisplay: NonNullable<RampMoneyOptions['currencyDisplay']>,
  digits: FractionDigits,
): string {
  const value = typeof amount === 'number' ? amount : Number.parseFloat(amount);
  if (!Number.isFinite(value)) return `${code} ${amount || 0}`;
  try {
    return formatNumber(value, { style: 'currency', currency: code, currencyDisplay, ...digits });
  } catch {
    return `${code} ${formatNumber(value, { minimumFractionDigits: 2, maximumFractionDigits: 2, ...digits })}`;
  }
}

/** "$25" and "$25.50", and what can be said when one of the two is odd. */
export function formatCurrencyAmount(value: number | string | null | undefined, currency: string): string {
  if (value === '' || value === null || value === undefined) return `0 ${currency}`;
  const amount = Number(value);
  if (!Number.isFinite(amount)) return `${value} ${currency}`;
  try {
    return formatNumber(amount, {
      style: 'currency',
      currency,
      minimumFractionDigits: Number.isInteger(amount) ? 0 : 2,
      maximumFractionDigits: 2,
    });
  } catch {
    return `${amount.toFixed(2)} ${currency}`;
  }
}

const NETWORK_SUFFIX = /_(SOL|SOLANA|ETH|ETHEREUM|BASE|POLYGON|MATIC|BSC|ARBITRUM|OPTIMISM|AVAX|TRX)$/;

/** "USDC" of a provider's "usdc_base". */
export const formatRampAssetSymbol = (symbol: string): string =>
  symbol.trim().toUpperCase().replace(NETWORK_SUFFIX, '');

const NETWORK_LABELS = new Map([
  ['base', 'Base'],
  ['bsc', 'BNB Smart Chain'],
  ['polygon', 'Polygon'],
  ['robinhood', 'Robinhood'],
  ['sol', 'Solana'],
  ['solana', 'Solana'],
]);

export function getRampNetworkLabel(network: string | null | undefined): string | undefined {
  const name = network?.trim().toLowerCase();
  if (!name) return undefined;
  const words = name.split(/[_-]/).filter(Boolean);
  return (
    NETWORK_LABELS.get(name) ?? words.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ')
  );
}

const LARGEST_POWER = 12;

/** The smallest amount and the round ones above it, for the buttons over the keypad. */
export function getRampBuyQuickAmounts(minimum: number, maximum?: number | null, count = 4): number[] {
  if (!Number.isFinite(minimum) || minimum < 1 || !Number.isInteger(count) || count < 1) return [];
  const cap = maximum && Number.isFinite(maximum) && maximum > 0 ? maximum : Number.POSITIVE_INFINITY;
  if (minimum > cap) return [];
  const amounts = new Set<number>();
  const add = (value: number) => {
    const amount = roundToCents(value);
    if (amounts.size < count && amount >= minimum && amount <= cap) amounts.add(amount);
  };
  add(minimum);
  for (
    let power = Math.max(0, Math.floor(Math.log10(minimum)) - 1);
    power <= LARGEST_POWER && amounts.size < count;
    power += 1
  ) {
    for (const multiple of [1, 2, 5]) add(multiple * 10 ** power);
  }
  return [...amounts].sort((one, other) => one - other);
}
