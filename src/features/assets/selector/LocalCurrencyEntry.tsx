import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** Leads from the tokens that somebody has to buying one. A guest has no wallet to buy into. */
export function LocalCurrencyEntry({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { user } = useAuth();
  if (!user) return null;
  const title = t('sheets.tokenSelector.buy', 'Buy with local currency');
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={styles.row}
      testID="token-selector.local-currency"
    >
      <View style={styles.mark}>
        <NativeIcon name="card-outline" size={sizes.iconMd} color={colors.primary} />
      </View>
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {t('sheets.tokenSelector.buyHint', 'By card or bank')}
        </Text>
      </View>
      <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    marginHorizontal: theme.layout.pageGutter,
    padding: theme.spacing.sm,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.semanticColors.surface.group,
  },
  mark: {
    width: theme.sizes.containerMd,
    height: theme.sizes.containerMd,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  texts: { flex: 1 },
}));
