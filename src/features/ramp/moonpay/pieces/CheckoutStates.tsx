import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

export function CheckoutLoading({ message }: { message: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View accessibilityLiveRegion="polite" style={styles.centred} testID="buy.moonpay-loading">
      <ActivityIndicator size="large" color={colors.primary} />
      <Text variant="body" color="secondary" align="center">
        {message}
      </Text>
    </View>
  );
}

/** The same over content that is still loading. */
export function LoadingOverlay({ message }: { message: string }) {
  return (
    <View style={styles.overlay}>
      <CheckoutLoading message={message} />
    </View>
  );
}

interface ErrorStateProps {
  title?: string;
  message: string;
  onRetry: () => void;
  retryLabel?: string;
  /** Another way to go on. */
  children?: ReactNode;
}

export function ErrorState({ retryLabel, onRetry, children, ...texts }: ErrorStateProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <Notice {...texts} icon="alert-circle" color={colors.error} testID="buy.moonpay-error">
      <Button size="full" onPress={onRetry} testID="buy.moonpay-retry">
        {retryLabel ?? t('common.retry', 'Retry')}
      </Button>
      {children}
    </Notice>
  );
}

interface DoneStateProps {
  title?: string;
  message: string;
  onDone: () => void;
}

export function DoneState({ onDone, ...texts }: DoneStateProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <Notice {...texts} icon="checkmark-circle" color={colors.success} testID="buy.moonpay-done">
      <Button size="full" onPress={onDone} testID="buy.moonpay-finish">
        {t('ramp.moonpay.done', 'Done')}
      </Button>
    </Notice>
  );
}

interface NoticeProps {
  icon: string;
  color: string;
  title?: string;
  message: string;
  children: ReactNode;
  testID: string;
}

function Notice({ icon, color, title, message, children, testID }: NoticeProps) {
  return (
    <ScrollView
      nestedScrollEnabled
      accessibilityLiveRegion="polite"
      style={styles.scroll}
      contentContainerStyle={styles.notice}
      testID={testID}
    >
      <NativeIcon name={icon} size={40} color={color} />
      {title ? (
        <Text variant="heading" align="center" accessibilityRole="header">
          {title}
        </Text>
      ) : null}
      <Text variant="body" color="secondary" align="center">
        {message}
      </Text>
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  centred: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    padding: theme.layout.pageGutter,
  },
  scroll: { flex: 1 },
  /** In the middle, and with large text as long as it needs. */
  notice: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    padding: theme.layout.pageGutter,
  },
  overlay: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    backgroundColor: theme.semanticColors.surface.canvas,
  },
}));
