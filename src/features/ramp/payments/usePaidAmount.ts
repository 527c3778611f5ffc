import { useTranslation } from '@/ui/language';
import { formatRampMoney } from '../rampTexts';
import type { OpenPayment } from './openPayments';

/** "$50.00" */
export function usePaidAmount() {
  const { language } = useTranslation();
  return ({ details: { fiatAmount, fiatCurrency } }: OpenPayment): string =>
    formatRampMoney(fiatAmount, fiatCurrency, language, { currencyDisplay: 'symbol' });
}
