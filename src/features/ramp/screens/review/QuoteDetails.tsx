import { PaymentMethodMark } from '@/features/deposit/pieces/PaymentMethodMark';
import { useTranslation } from '@/ui/language';
import type { BuyFlowReview } from '../../buy/buyFlowTypes';
import { getRampNetworkLabel } from '../../rampTexts';
import { isPaymentMark } from '../pickers/presentationKind';
import { QuoteRow } from './QuoteRow';
import { formatQuoteRate } from './quoteTexts';

interface QuoteDetailsProps
  extends Pick<BuyFlowReview, 'quote' | 'paymentMethodName' | 'paymentMethodKind' | 'network'> {
  isStacked: boolean;
}

/** The rate, the way to pay and the network of an offer. */
export function QuoteDetails({
  quote,
  paymentMethodName,
  paymentMethodKind,
  network,
  isStacked,
}: QuoteDetailsProps) {
  const { t, language } = useTranslation();
  const rate = quote.breakdown?.rate;
  const networkLabel = getRampNetworkLabel(network);
  return (
    <>
      {rate && (
        <QuoteRow
          label={t('ramp.review.rate', 'Rate')}
          value={formatQuoteRate(rate, quote, language)}
          isStacked={isStacked}
        />
      )}
      <QuoteRow
        label={t('ramp.review.method', 'Payment method')}
        value={
          isPaymentMark(paymentMethodKind) ? (
            <PaymentMethodMark kind={paymentMethodKind} />
          ) : (
            paymentMethodName
          )
        }
        isStacked={isStacked}
      />
      {networkLabel && (
        <QuoteRow label={t('ramp.review.network', 'Network')} value={networkLabel} isStacked={isStacked} />
      )}
    </>
  );
}
