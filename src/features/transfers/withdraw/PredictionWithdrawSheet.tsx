import type { PredictionWithdrawFields } from '@/features/deposit/entry/fundingTransferParams';
import { MoveToDepositView } from './MoveToDepositView';
import { WithdrawView } from './WithdrawView';

interface PredictionWithdrawSheetProps extends PredictionWithdrawFields {
  onBack?: () => void;
  onClose: () => void;
}

/** Takes cash out of a prediction venue, or moves everything from an old Safe into the wallet that replaced it. */
export function PredictionWithdrawSheet({ mode, ...props }: PredictionWithdrawSheetProps) {
  return mode === 'moveToDeposit' ? <MoveToDepositView {...props} /> : <WithdrawView {...props} />;
}
