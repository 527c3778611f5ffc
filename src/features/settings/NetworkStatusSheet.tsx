import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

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
export function NetworkStatusSheet({ onRetry, onClose }: NetworkStatusPayload & { onClose?: () => void }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const retry = () => {
    onRetry?.();
    onClose?.();
  };
  return (
    <View style={styles.sheet} testID="app.offline">
      <View style={styles.badge}>
        <NativeIcon name="cloud-offline-outline" size={sizes.iconXl} color={colors.warning} />
      </View>
      <View style={styles.texts}>
        <Text variant="h2" accessibilityRole="header" style={styles.centred}>
          {t('sheets.networkStatus.title', 'You’re offline')}
        </Text>
        <Text variant="bodySmall" color="secondary" style={styles.centred}>
          {t(
            'sheets.networkStatus.subtitle',
            'Prices and balances may be out of date. Check your Wi-Fi or mobile data.',
          )}
        </Text>
      </View>
      <Button
        variant="secondary"
        size="large"
        onPress={retry}
        style={styles.retry}
        testID="app.offline.retry"
      >
        {t('sheets.networkStatus.retry', 'Try again')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { gap: theme.spacing.xl, padding: theme.layout.pageGutter, paddingTop: theme.spacing.xxl },
  badge: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.warningSoft,
  },
  texts: { gap: theme.spacing.sm },
  centred: { textAlign: 'center' },
  retry: { borderWidth: theme.border.width, borderColor: theme.colors.border },
}));
