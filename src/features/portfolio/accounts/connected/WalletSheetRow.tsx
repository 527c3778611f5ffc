import { Pressable, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { MOTION_CSS_CHIP } from '@/ui/motion/motionTokens';
import { Text } from '@/ui/text/Text';
import { NuvraLogoMark, PolymarketLogo } from './logos';

interface WalletSheetRowProps {
  icon?: string;
  /** A logo in place of the icon. */
  brand?: 'polymarket' | 'nuvra';
  label: string;
  detail: string;
  selected?: boolean;
  onPress: () => void;
  actionLabel?: string;
  onAction?: () => void;
  actionTestID?: string;
  onManage?: () => void;
  manageTestID?: string;
  testID: string;
}

/** An account or a wallet, with what can be done with it. */
export function WalletSheetRow({
  icon,
  brand,
  label,
  detail,
  selected = false,
  onPress,
  actionLabel,
  onAction,
  actionTestID,
  onManage,
  manageTestID,
  testID,
}: WalletSheetRowProps) {
  const { t } = useTranslation();
  const { colors, semanticColors, sizes, radius } = useUnistyles().theme;
  const ground = {
    ...MOTION_CSS_CHIP,
    transitionProperty: [...MOTION_CSS_CHIP.transitionProperty],
    borderRadius: radius.xl,
    borderWidth: 1.5,
    borderColor: selected ? colors.primary : semanticColors.surface.interactive,
    backgroundColor: selected ? semanticColors.surface.selected : semanticColors.surface.interactive,
  };
  return (
    <Animated.View style={ground}>
      <View style={styles.row}>
        <View style={styles.account}>
          <MotionPressable
            feedback="row"
            accessibilityRole="button"
            accessibilityState={{ selected }}
            accessibilityLabel={`${label}, ${detail}`}
            onPress={onPress}
            testID={testID}
            style={styles.choice}
          >
            <View style={styles.mark}>
              {brand === 'polymarket' && <PolymarketLogo size={sizes.containerMd} />}
              {brand === 'nuvra' && <NuvraLogoMark size={sizes.containerMd} />}
              {!brand && (
                <NativeIcon
                  name={icon}
                  size={sizes.iconLg}
                  color={selected ? colors.primary : colors.typography}
                />
              )}
            </View>
            <View style={styles.texts}>
              <Text variant="bodySmall" fontWeight="semiBold">
                {label}
              </Text>
              <Text variant="caption" color="secondary">
                {detail}
              </Text>
            </View>
          </MotionPressable>
          {actionLabel && onAction ? (
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={`${actionLabel} ${label}`}
              hitSlop={8}
              onPress={onAction}
              testID={actionTestID}
              style={styles.action}
            >
              <Text variant="caption" fontWeight="semiBold" color="primary">
                {actionLabel}
              </Text>
            </MotionPressable>
          ) : null}
        </View>
        {onManage && (
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('connectedAccounts.manageRow', 'Manage {{account}}', { account: label })}
            hitSlop={8}
            onPress={onManage}
            testID={manageTestID}
            style={styles.manage}
          >
            <NativeIcon name="ellipsis-horizontal" size={sizes.iconMd} color={colors.secondaryText} />
          </MotionPressable>
        )}
        {/* A finger may take the whole row; for everybody else there is one button. */}
        <Pressable accessible={false} focusable={false} aria-hidden onPress={onPress} style={styles.check}>
          <NativeIcon
            name={selected ? 'checkmark-circle' : 'ellipse-outline'}
            size={sizes.iconLg}
            color={selected ? colors.primary : colors.border}
          />
        </Pressable>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  account: { flex: 1, minWidth: 0 },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    paddingLeft: theme.spacing.md,
  },
  mark: { width: theme.sizes.containerMd, alignItems: 'center' },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  // Below the texts, which need the width on a narrow phone.
  action: {
    alignSelf: 'flex-start',
    marginLeft: theme.sizes.containerMd + 2 * theme.spacing.md,
    marginBottom: theme.spacing.md,
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.container,
  },
  check: { alignSelf: 'stretch', justifyContent: 'center', paddingRight: theme.spacing.md },
  manage: {
    width: theme.sizes.containerSm,
    height: theme.sizes.containerMd,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
