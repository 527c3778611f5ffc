import { showPredictionToast } from '@/core/trading/notices/predictionToasts';
import type { PredictionToastOptions } from '@/core/trading/notices/toastPresentation';
import { Button } from '@/ui/controls/Button';
import { Specimen } from '@/ui/gallery/Specimen';
import { PredictionExecutionNotice } from './PredictionExecutionNotice';
import { PurchaseProgressCard } from './PredictionPurchaseNotice';
import { PredictionToast } from './PredictionToast';

const matched = { type: 'trade-matched', outcome: 'Yes', side: 'BUY', price: 0.42, size: 10 } as const;

const toasts: readonly PredictionToastOptions[] = [
  matched,
  { type: 'sell', outcome: 'No', shares: 12.5, price: 0.61, amount: 7.63 },
  {
    type: 'error',
    message: 'Edit amount',
    description: 'Funding and market costs exceed the limit. Edit the amount and review again, or close.',
  },
  { type: 'order-cancelled' },
  { type: 'info', message: 'Selling stays open while trading is turned off.' },
];

const stay = () => undefined;

/** How trades tell their outcome, for the gallery. */
export function TradeNoticePieces() {
  return (
    <>
      <Specimen name="Prediction toasts">
        {toasts.map((options) => (
          <PredictionToast key={options.type} options={options} onDismiss={stay} />
        ))}
        <Button
          variant="secondary"
          testID="gallery.notices.toast"
          onPress={() => showPredictionToast(matched)}
        >
          Show one
        </Button>
      </Specimen>
      <Specimen name="Execution notice">
        {(['authorization', 'partial', 'filled', 'failed'] as const).map((status) => (
          <PredictionExecutionNotice key={status} status={status} testID={`gallery.notices.${status}`} />
        ))}
      </Specimen>
      <Specimen name="Purchase notice">
        <PurchaseProgressCard
          progress={{
            status: 'unknown',
            title: 'Purchase needs support',
            detail: 'We couldn’t confirm the result. Contact support before buying again.',
          }}
          action={{ label: 'Contact support', onPress: stay }}
          onDismiss={stay}
        />
      </Specimen>
    </>
  );
}
