import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** Leads out of what "Explore more" has opened. */
export function BackRow({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.row}>
      <MotionPressable
        feedback="compact"
        accessibilityRole="button"
        hitSlop={12}
        onPress={onPress}
        testID="sports.explore.back"
        style={styles.button}
      >
        <NativeIcon name="chevron-back" size={sizes.iconSm} color={colors.secondaryText} />
        <Text variant="bodySmall" fontWeight="semiBold" color="secondary">
          {t('sports.discovery.backToGames', 'All games')}
        </Text>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.md,
  },
  button: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
}));
