import { useTranslation } from '@/ui/language';
import { formatRampMoney } from '../../rampTexts';

/** Writes money of one currency: "$50" and "$50.25", or with cents in any case. */
export function useRampMoney(currency: string) {
  const { language } = useTranslation();
  return (amount: number | string, { cents = false } = {}): string =>
    formatRampMoney(amount, currency, language, {
      currencyDisplay: 'symbol',
      minimumFractionDigits: cents || !Number.isInteger(Number(amount)) ? 2 : 0,
      maximumFractionDigits: 2,
    });
}
