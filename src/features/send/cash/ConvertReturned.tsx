import { ConvertUsdceButton } from '@/features/transfers/usdce/ConvertUsdceButton';
import { useOlderDollars } from '@/features/transfers/usdce/useOlderDollars';

/** For cash that has come back as the older dollar: no total counts it before it is converted. */
export function ConvertReturned({ onDone }: { onDone: () => void }) {
  const returned = useOlderDollars(true);
  return <ConvertUsdceButton amountRaw={returned} onClose={onDone} testID="send.result.convert" />;
}
