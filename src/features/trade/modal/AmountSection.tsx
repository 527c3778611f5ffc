import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { touchThrough } from '@/ui/gestures/touchThrough';
import { AmountCaret } from '@/ui/inputs/AmountCaret';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { ModalMedia } from './ModalMedia';
import type { InputActionAmount, InputActionToken } from './modalConfig';
import { getEstimateText, type ModalLayout } from './modalRules';

interface AmountSectionProps {
  amount: InputActionAmount;
  layout: ModalLayout;
  hasFields: boolean;
  isKeypadShown: boolean;
  /** Without it the amount can't be pressed. */
  onPress?: () => void;
}

/** The large amount, with the lines that explain it. */
export function AmountSection({ amount, layout, hasFields, isKeypadShown, onPress }: AmountSectionProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { placing } = layout;
  const { label, token, supportingLines = 1, availableValue } = amount;
  const accentColor = amount.accentColor ?? colors.primary;
  const keypadText = isKeypadShown ? amount.keyboardSupportingText : undefined;
  const supportingText = keypadText || amount.supportingText;
  return (
    <View style={[styles.section, placing && styles.filling]} testID="input-action.amount">
      {/* Under the content, not around it: the token and the accessory are buttons of their own. */}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('trade.modal.editAmount', 'Edit amount')}
        disabled={!onPress}
        onPress={onPress}
        style={styles.target}
        testID="input-action.amount.edit"
      />
      <View style={styles.row}>
        <View style={styles.block}>
          <View style={styles.inert}>
            {!placing && label ? <Text variant="caption">{label}</Text> : null}
            <Figures amount={amount} layout={layout} hasFields={hasFields} accent={accentColor} />
          </View>
          {token || supportingText ? (
            <View style={[styles.meta, placing && styles.centred]}>
              {token && <TokenPill token={token} accent={accentColor} />}
              {supportingText ? (
                <View style={[styles.inert, styles.shrink]}>
                  <Text
                    variant={keypadText ? 'caption' : 'bodySmall'}
                    fontWeight={keypadText ? 'semiBold' : undefined}
                    color="secondary"
                    align={placing ? 'center' : undefined}
                    numberOfLines={layout.stacked ? undefined : supportingLines || undefined}
                    style={styles.figures}
                    testID="input-action.supporting"
                  >
                    {supportingText}
                  </Text>
                </View>
              ) : null}
            </View>
          ) : null}
        </View>
        {amount.sideAccessory ? <View style={styles.touched}>{amount.sideAccessory}</View> : null}
      </View>
      {!placing && availableValue ? (
        <View style={[styles.meta, styles.inert]}>
          <Text variant="caption">{amount.availableLabel ?? t('trade.modal.available', 'Available')}</Text>
          <View style={styles.divider} />
          <Text variant="caption" color="primary" fontWeight="bold">
            {availableValue}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

function Figures(props: Pick<AmountSectionProps, 'amount' | 'layout' | 'hasFields'> & { accent: string }) {
  const { amount, layout, hasFields, accent } = props;
  const { placing, compact, low, stacked } = layout;
  const { colors } = useUnistyles().theme;
  const text = `${amount.prefix ?? ''}${amount.value || amount.placeholder || '0'}`;
  const color = amount.value ? colors.typography : colors.secondaryText;
  const caret = (height: number) =>
    amount.active && (
      <View style={styles.caret}>
        <AmountCaret height={responsiveSize(height)} color={accent} />
      </View>
    );

  if (placing && (compact || stacked)) {
    const isSmall = (hasFields || low) && !stacked;
    return (
      <View style={styles.plain}>
        <Text
          variant={isSmall ? 'balanceBig' : 'balanceMega'}
          align="center"
          aria-live="polite"
          style={[styles.shrink, { color }]}
        >
          {text}
        </Text>
        {caret(isSmall ? 28 : 38)}
        {amount.suffix ? <Text variant="bodySmall" color="secondary">{` ${amount.suffix}`}</Text> : null}
      </View>
    );
  }
  const estimate = getEstimateText(amount);
  const isSmall = compact || hasFields;
  return (
    <AnimatedAmountDisplay
      amount={text}
      symbol={amount.suffix}
      size="console"
      compact={isSmall}
      align={placing ? 'center' : 'left'}
      color={color}
      caret={caret(isSmall ? 42 : 52)}
      showEstimate={!placing && estimate !== ''}
      estimateValue={estimate}
      estimatePrefix={amount.estimatePrefix}
    />
  );
}

function TokenPill({ token, accent }: { token: InputActionToken; accent: string }) {
  const { colors } = useUnistyles().theme;
  const { label, onPress, icon = 'ellipse' } = token;
  const content = (
    <>
      <ModalMedia media={{ ...token, icon }} size={22} iconSize={15} color={accent} isRound />
      <Text variant="body" fontWeight="bold" numberOfLines={1}>
        {label}
      </Text>
    </>
  );
  if (!onPress) return <View style={styles.token}>{content}</View>;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={token.accessibilityLabel ?? label}
      onPress={onPress}
      style={styles.token}
      testID="input-action.token"
    >
      {content}
      <NativeIcon name="chevron-down" size={responsiveSize(16)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create(({ spacing, radius, semanticColors: { surface, separator } }) => ({
  section: { gap: spacing.sm },
  filling: { flexGrow: 1, justifyContent: 'center' },
  target: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, borderRadius: radius.lg },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, ...touchThrough },
  block: { flex: 1, gap: spacing.xs, ...touchThrough },
  inert: { pointerEvents: 'none' },
  touched: { pointerEvents: 'auto' },
  shrink: { flexShrink: 1 },
  plain: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
  caret: { marginLeft: 3 },
  meta: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, ...touchThrough },
  centred: { justifyContent: 'center' },
  figures: { ...tabularFigures },
  divider: { width: 1, height: 12, backgroundColor: separator.strong },
  token: {
    pointerEvents: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    minHeight: responsiveSize(36),
    paddingLeft: spacing.sm,
    paddingRight: spacing.md,
    borderRadius: radius.full,
    backgroundColor: surface.group,
  },
}));
