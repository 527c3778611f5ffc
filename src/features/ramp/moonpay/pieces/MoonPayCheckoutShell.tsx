import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ShellProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of the checkout's own screens. */
export function MoonPayCheckoutShell({ title, onClose, children }: ShellProps) {
  const paddingBottom = useBottomSafeArea();
  return (
    <BackgroundGradient testID="buy.moonpay-headless">
      <View style={[styles.safe, { paddingBottom }]}>
        <View style={styles.header}>
          <View style={styles.balance} />
          <Text
            variant="body"
            fontWeight="semiBold"
            align="center"
            accessibilityRole="header"
            style={styles.title}
          >
            {title}
          </Text>
          <CloseButton onClose={onClose} />
        </View>
        {children}
      </View>
    </BackgroundGradient>
  );
}

/** The frame of the provider's pages, which bring their own titles. */
export function MoonPayHostedFrameSurface({
  onClose,
  children,
  testID,
}: Omit<ShellProps, 'title'> & { testID: string }) {
  const paddingBottom = useBottomSafeArea();
  return (
    <View style={[styles.surface, { paddingBottom }]} testID={testID}>
      <View style={styles.closeRow}>
        <CloseButton onClose={onClose} />
      </View>
      <View style={styles.hosted}>{children}</View>
    </View>
  );
}

function CloseButton({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { semanticColors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="control"
      accessibilityRole="button"
      accessibilityLabel={t('ramp.moonpay.close', 'Close MoonPay')}
      hitSlop={4}
      onPress={onClose}
      testID="buy.moonpay-close"
      style={styles.close}
    >
      <NativeIcon name="close" size={20} color={semanticColors.text.primary} />
    </MotionPressable>
  );
}

const CLOSE_SIZE = 44;

const styles = StyleSheet.create((theme) => ({
  safe: { flex: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.lg,
    paddingHorizontal: theme.layout.pageGutter,
  },
  balance: { width: CLOSE_SIZE },
  title: { flex: 1 },
  close: {
    width: CLOSE_SIZE,
    height: CLOSE_SIZE,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  surface: { flex: 1, backgroundColor: theme.semanticColors.surface.canvas },
  closeRow: {
    flexDirection: 'row',
    justifyContent: 'flex-end',
    paddingVertical: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
  },
  hosted: { flex: 1 },
}));
