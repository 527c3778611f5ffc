import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { AccountContext } from './accountTexts';
import { NuvraLogoMark, PolymarketLogo } from './logos';

interface AccountContextBarProps {
  context: AccountContext;
  isLoading: boolean;
  onOpen: () => void;
  onAdd: () => void;
}

/** The account in use, with the ways to change it and to add another. */
export function AccountContextBar({ context, isLoading, onOpen, onAdd }: AccountContextBarProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const withHaptics = (open: () => void) => () => {
    haptics.sheet();
    open();
  };
  return (
    <View style={styles.bar}>
      <View style={styles.account} testID="connectedAccounts.context.open">
        <MotionPressable
          feedback="row"
          accessibilityRole="button"
          accessibilityLabel={t('connectedAccounts.current', 'Current prediction account: {{account}}', {
            account: context.name,
          })}
          accessibilityHint={t(
            'connectedAccounts.currentHint',
            'Choose which prediction account to view and use for new trades',
          )}
          onPress={withHaptics(onOpen)}
          testID="connectedAccounts.switcher.open"
          style={styles.open}
        >
          <View style={styles.mark}>
            {isLoading ? (
              <ActivityIndicator color={colors.secondaryText} />
            ) : context.kind === 'linked' ? (
              <PolymarketLogo size={sizes.containerSm} />
            ) : context.kind === 'managed' ? (
              <NuvraLogoMark size={sizes.containerSm} />
            ) : (
              <NativeIcon name="grid-outline" size={sizes.iconLg} color={colors.typography} />
            )}
          </View>
          <View style={styles.texts}>
            <Text variant="caption" color="secondary" numberOfLines={1}>
              {context.caption}
            </Text>
            <Text variant="bodySmall" fontWeight="bold" numberOfLines={2}>
              {context.name}
            </Text>
          </View>
          <NativeIcon name="chevron-down" size={sizes.iconSm} color={colors.secondaryText} />
        </MotionPressable>
      </View>
      <View testID="connectedAccounts.context.add">
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('connectedAccounts.addLabel', 'Add wallet or Polymarket account')}
          onPress={withHaptics(onAdd)}
          testID="connectedAccounts.add.open"
          style={styles.add}
        >
          <NativeIcon name="add" size={sizes.iconMd} color={colors.typography} />
          <Text variant="bodySmall" fontWeight="semiBold">
            {t('connectedAccounts.add', 'Add')}
          </Text>
        </MotionPressable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => {
  const control = {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: theme.layout.primaryActionHeight,
    borderRadius: theme.radius.xl,
    backgroundColor: theme.semanticColors.surface.interactive,
  } as const;
  return {
    bar: { flexDirection: 'row', gap: theme.spacing.sm },
    account: { flex: 1, minWidth: 0 },
    open: {
      ...control,
      gap: theme.spacing.md,
      paddingHorizontal: theme.spacing.md,
      paddingVertical: theme.spacing.sm,
    },
    mark: { width: theme.sizes.containerSm, alignItems: 'center' },
    texts: { flex: 1, minWidth: 0 },
    add: { ...control, gap: theme.spacing.xs, paddingHorizontal: theme.spacing.lg },
  };
});
