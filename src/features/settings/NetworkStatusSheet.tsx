import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useTranslation } from '@/ui/language';
import { QuestionSheet } from './kit/QuestionSheet';

interface NetworkStatusPayload {
  /** Looks for the network once more. */
  onRetry?: () => unknown;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.NETWORK_STATUS]: NetworkStatusPayload;
  }
}

/** Stands while the phone is offline. */
export function NetworkStatusSheet({
  onRetry,
  onClose,
  scrollRef,
}: NetworkStatusPayload & Partial<SheetControls>) {
  const { t } = useTranslation();
  const retry = () => {
    onRetry?.();
    onClose?.();
  };
  return (
    <QuestionSheet
      icon="cloud-offline-outline"
      tone="warning"
      title={t('sheets.networkStatus.title', 'You’re offline')}
      text={t(
        'sheets.networkStatus.subtitle',
        'Prices and balances may be out of date. Check your Wi-Fi or mobile data.',
      )}
      buttons={[
        {
          label: t('sheets.networkStatus.retry', 'Try again'),
          onPress: retry,
          testID: 'app.offline.retry',
        },
      ]}
      scrollRef={scrollRef}
      testID="app.offline"
    />
  );
}
