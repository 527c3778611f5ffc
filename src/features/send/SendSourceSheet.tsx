import { useUnistyles } from 'react-native-unistyles';
import { SendOptionRow } from '@/features/transfers/kit/SendOptionRow';
import { SendSheetOverlay } from '@/features/transfers/kit/SendSheetOverlay';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { SEND_COPY } from './sendCopy';
import { SEND_SOURCE } from './sendTypes';
import { useSendSource } from './useSendSource';

/** Whether cash is sent, or a token. */
export function SendSourceSheet({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { typography } = useUnistyles().theme.colors;
  const { source, chooseCash, openTokenSelector } = useSendSource();
  const { title, cash, token, tokenTitle } = SEND_COPY.source;
  const isCash = source === SEND_SOURCE.CASH;
  const select = (choose: () => void) => () => {
    onClose();
    choose();
  };
  return (
    <SendSheetOverlay title={title} onClose={onClose} testID="send.source-sheet">
      <SendOptionRow
        title={t('send.cash', 'Cash')}
        description={cash}
        leading={<NativeIcon name="cash-outline" size={20} color={typography} />}
        selected={isCash}
        onPress={isCash ? onClose : select(chooseCash)}
        testID="send.source-cash"
      />
      <SendOptionRow
        title={tokenTitle}
        description={token}
        leading={<NativeIcon name="wallet-outline" size={20} color={typography} />}
        showChevron
        onPress={select(openTokenSelector)}
        testID="send.source-token"
      />
    </SendSheetOverlay>
  );
}
