import { haptics } from '@/ui/haptics';
import { CashOutView } from './CashOutView';
import { useCashOutFlow } from './useCashOutFlow';

interface CashOutSheetProps {
  onClose: () => void;
  onBack?: () => void;
}

/** Pays cash, or USDC of the wallet, out to the person's bank. */
export function CashOutSheet({ onClose, onBack }: CashOutSheetProps) {
  const flow = useCashOutFlow();
  const close = () => {
    flow.dismissReceipt();
    haptics.sheet();
    onClose();
  };
  return <CashOutView flow={flow} onClose={close} onBack={onBack} />;
}
