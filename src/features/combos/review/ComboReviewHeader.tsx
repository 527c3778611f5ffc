import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Badge } from '@/ui/badge/Badge';
import { NuvraMark } from '@/ui/brand/NuvraMark';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

export function ComboReviewHeader({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.header}>
      <View style={styles.logo}>
        <NuvraMark size={18} color={colors.brandLime} />
      </View>
      <Text variant="h2" color="primary" accessibilityRole="header" style={styles.title}>
        {t('combo.review.title', 'Your combo')}
      </Text>
      <Badge size="sm" variant="neutral" text={t('combo.review.beta', 'Beta')} style={styles.whole} />
      <View style={styles.grow} />
      <GlassIconButton
        icon="close"
        iconSize={21}
        iconColor={colors.typography}
        accessibilityLabel={t('common.close', 'Close')}
        onPress={onClose}
        testID="combo.close"
      />
    </View>
  );
}

const styles = StyleSheet.create(({ spacing, layout, radius, colors }) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingTop: spacing.sm,
    paddingHorizontal: layout.pageGutter,
  },
  logo: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    borderCurve: 'continuous',
    backgroundColor: colors.brandCanvas,
  },
  title: { flexShrink: 1 },
  whole: { flexShrink: 0 },
  grow: { flexGrow: 1 },
}));
