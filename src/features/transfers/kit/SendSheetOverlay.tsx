import { type ReactNode, useEffect } from 'react';
import { Keyboard, Pressable, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useEscapeKey } from '@/ui/keyboard/escapeKey';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { useHasLargeText } from '@/ui/layout/largeText';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { EaseView } from '@/ui/motion/EaseView';
import type { EaseTransition } from '@/ui/motion/easePresets';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

interface SendSheetOverlayProps {
  title: string;
  description?: string;
  showClose?: boolean;
  /** The close button and a press beside the sheet. */
  onClose: () => void;
  children: ReactNode;
  /** Stays in sight under the rows, unless large text would leave them no room. */
  footer?: ReactNode;
  testID?: string;
}

const ease = (duration: number): EaseTransition => ({ type: 'timing', duration, easing: 'easeInOut' });

/** A sheet over the send flow's own screen: the app's shared sheets would come up below it. */
export function SendSheetOverlay({
  title,
  description,
  showClose = true,
  onClose,
  children,
  footer,
  testID,
}: SendSheetOverlayProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { height } = useAppDimensions();
  const bottomInset = useBottomSafeArea();
  const hasLargeText = useHasLargeText();
  // It would stay up from the field below, and cover the sheet.
  useEffect(() => Keyboard.dismiss(), []);
  useEscapeKey(onClose);
  return (
    <View style={styles.layer} testID={testID} accessibilityViewIsModal>
      <EaseView
        initialAnimate={{ opacity: 0 }}
        animate={{ opacity: 1 }}
        transition={ease(140)}
        style={styles.cover}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('send.sheet.dismiss', 'Dismiss')}
          onPress={onClose}
          style={[styles.cover, styles.backdrop]}
        />
      </EaseView>
      <EaseView
        initialAnimate={{ opacity: 0, translateY: 40 }}
        animate={{ opacity: 1, translateY: 0 }}
        transition={ease(220)}
        style={[styles.sheet, { maxHeight: height * 0.86, paddingBottom: bottomInset + 16 }]}
      >
        <View style={styles.grabber} />
        <View style={styles.header}>
          <View style={styles.titles}>
            <Text variant="heading" fontWeight="semiBold" accessibilityRole="header">
              {title}
            </Text>
            {description ? (
              <Text variant="bodySmall" color="secondary">
                {description}
              </Text>
            ) : null}
          </View>
          {showClose && (
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={t('send.sheet.close', 'Close {{title}}', { title })}
              hitSlop={4}
              onPress={onClose}
              testID={testID && `${testID}.close`}
              style={styles.close}
            >
              <NativeIcon name="close" size={20} color={colors.typography} />
            </MotionPressable>
          )}
        </View>
        <ScrollView bounces={false} showsVerticalScrollIndicator={false} style={styles.rows}>
          {children}
          {hasLargeText && <View style={styles.scrolledFooter}>{footer}</View>}
        </ScrollView>
        {!hasLargeText && footer}
      </EaseView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => {
  const cover = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;
  return {
    layer: { ...cover, justifyContent: 'flex-end' },
    cover,
    backdrop: { backgroundColor: withAlpha(theme.colors.black, 0.6) },
    sheet: {
      paddingHorizontal: theme.layout.pageGutter,
      borderTopLeftRadius: theme.layout.sheetRadius,
      borderTopRightRadius: theme.layout.sheetRadius,
      borderCurve: 'continuous',
      backgroundColor: theme.colors.surface1,
    },
    grabber: {
      alignSelf: 'center',
      width: 36,
      height: 5,
      marginTop: theme.spacing.sm,
      borderRadius: theme.radius.full,
      backgroundColor: theme.semanticColors.separator.strong,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'flex-start',
      gap: theme.spacing.sm,
      paddingTop: theme.spacing.lg,
      paddingBottom: theme.spacing.md,
    },
    titles: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
    close: {
      width: 40,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: theme.radius.full,
      backgroundColor: theme.semanticColors.surface.interactive,
    },
    // The rows' marks and texts stand in line with the title; the chosen row's ground reaches beyond.
    rows: { flexGrow: 0, flexShrink: 1, marginHorizontal: -theme.spacing.md },
    scrolledFooter: { paddingHorizontal: theme.spacing.md },
  };
});
