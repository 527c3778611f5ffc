import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { closeThenRun } from './closeThenRun';

interface SignOutSheetProps {
  onClose: () => unknown;
  onSignOut: () => Promise<unknown>;
}

/** Asks before somebody leaves. */
export function SignOutSheet({ onClose, onSignOut }: SignOutSheetProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.sheet} testID="signOut">
      <View style={styles.badge}>
        <NativeIcon name="log-out-outline" size={sizes.iconXl} color={colors.primary} />
      </View>
      <View style={styles.texts}>
        <Text variant="h2" fontWeight="bold" align="center" accessibilityRole="header">
          {t('sheets.signOut.title', 'Sign out?')}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {t('sheets.signOut.subtitle', 'Your money and positions stay yours. Sign in again at any time.')}
        </Text>
      </View>
      <View style={styles.buttons}>
        <Button
          variant="secondary"
          size="large"
          onPress={() => void onClose()}
          style={styles.button}
          testID="signOut.cancel"
        >
          {t('sheets.signOut.cancel', 'Cancel')}
        </Button>
        <Button
          variant="danger"
          size="large"
          onPress={() => closeThenRun(onClose, onSignOut)}
          style={styles.button}
          testID="signOut.confirm"
        >
          {t('sheets.signOut.confirm', 'Sign out')}
        </Button>
      </View>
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
    backgroundColor: theme.colors.primarySoft,
  },
  texts: { gap: theme.spacing.sm },
  buttons: { flexDirection: 'row', gap: theme.spacing.md },
  button: { flex: 1 },
}));
