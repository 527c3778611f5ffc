import { formatSixDecimals } from '@/core/trading/cash/balanceAmounts';
import { leaveFor } from '@/frame/leaveFor';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { openUsdceConversion } from './openUsdceConversion';

interface ConvertUsdceButtonProps {
  /** From `useOlderDollars`. */
  amountRaw: bigint;
  /** Closes the screen that it stands on. */
  onClose: () => void;
  testID: string;
}

/** For cash that has come back as the older dollar: no total counts it before it is converted. */
export function ConvertUsdceButton({ amountRaw, onClose, testID }: ConvertUsdceButtonProps) {
  const { t } = useTranslation();
  if (amountRaw === 0n) return null;
  return (
    <Button
      size="full"
      onPress={() => leaveFor(onClose, () => openUsdceConversion(amountRaw))}
      testID={testID}
    >
      {t('prediction.usdce.convert', 'Convert {{amount}} USDC.e', { amount: formatSixDecimals(amountRaw) })}
    </Button>
  );
}
