import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { TransferHeader } from '../kit/TransferPieces';
import { CashOutAmountStep } from './CashOutAmountStep';
import { CashOutReviewStep } from './CashOutReviewStep';
import { CashOutStatusStep } from './CashOutStatusStep';
import type { CashOutFlow } from './useCashOutFlow';

interface CashOutViewProps {
  flow: CashOutFlow;
  onClose: () => void;
  /** Where there is another screen to go back to. */
  onBack?: () => void;
}

export function CashOutView({ flow, onClose, onBack }: CashOutViewProps) {
  const { t } = useTranslation();
  const { step, attempt } = flow;
  return (
    <ScreenWrapper testID="cashout">
      <TransferHeader
        title={step === 'review' ? t('cashOut.review', 'Review') : t('cashOut.title', 'Cash out')}
        step={step}
        onBack={step === 'review' ? flow.editAmount : onBack}
        onClose={onClose}
      />
      {step === 'amount' && <CashOutAmountStep flow={flow} />}
      {step === 'review' && <CashOutReviewStep flow={flow} />}
      {attempt && <CashOutStatusStep flow={flow} attempt={attempt} onClose={onClose} />}
    </ScreenWrapper>
  );
}
