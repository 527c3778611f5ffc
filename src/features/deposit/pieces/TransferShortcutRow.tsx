import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { type PaymentMark, PaymentMethodMark } from './PaymentMethodMark';

export interface ShortcutRow {
  label: string;
  description?: string;
  icon?: string;
  /** The row pays by card, with this wallet of the phone. */
  paymentMark?: PaymentMark;
  /** Sets the row off from the others while it can be pressed. */
  recommended?: boolean;
  disabled?: boolean;
  /** Why it is disabled. */
  disabledLabel?: string;
  onPress: () => void;
  testID: string;
}

/** One way to add money. */
export function TransferShortcutRow({
  label,
  description,
  balance,
  icon,
  paymentMark,
  recommended = false,
  disabled = false,
  disabledLabel,
  onPress,
  testID,
}: ShortcutRow & { balance?: string }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isRecommended = recommended && !disabled;
  const badge = t('deposit.shortcut.recommended', 'Recommended');
  const status = disabled ? (disabledLabel ?? t('deposit.shortcut.noFunds', 'No funds available')) : balance;
  const spoken = [
    label,
    description,
    balance,
    isRecommended && badge,
    disabled && (disabledLabel ?? t('deposit.shortcut.noFundsSpoken', 'No funds')),
  ];
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={spoken.filter(Boolean).join('. ')}
      disabled={disabled}
      onPress={onPress}
      style={[styles.row, isRecommended && styles.recommended]}
      testID={testID}
    >
      <View style={styles.mark}>
        {paymentMark ? (
          <NativeIcon name="card-outline" size={responsiveSize(20)} color={colors.typography} />
        ) : icon ? (
          <NativeIcon name={icon} size={responsiveSize(18)} color={colors.primary} />
        ) : null}
      </View>
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold">
          {label}
        </Text>
        {description ? <Text variant="caption">{description}</Text> : null}
        {paymentMark && (
          <View style={styles.payment}>
            <PaymentMethodMark kind={paymentMark} />
            {isRecommended && (
              <Text variant="small" fontWeight="semiBold" style={styles.badge}>
                {badge}
              </Text>
            )}
          </View>
        )}
        {status ? (
          <Text variant="caption" fontWeight="semiBold">
            {status}
          </Text>
        ) : null}
      </View>
      <NativeIcon name="chevron-forward" size={responsiveSize(18)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: responsiveSize(76),
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.xl,
    borderWidth: 1,
    borderColor: theme.semanticColors.separator.subtle,
    backgroundColor: theme.semanticColors.surface.group,
  },
  recommended: { borderColor: theme.colors.primary },
  mark: {
    width: responsiveSize(40),
    height: responsiveSize(40),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  texts: { flex: 1, gap: 2 },
  payment: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.sm },
  badge: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    overflow: 'hidden',
    backgroundColor: theme.semanticColors.surface.selected,
  },
}));
