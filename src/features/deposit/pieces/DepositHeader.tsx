import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface DepositHeaderProps {
  title: string;
  subtitle?: string;
  /** What the system's bars cover. */
  topInset: number;
  onBack: () => void;
  onClose: () => void;
}

/** One step back on the left, out of it all on the right. */
export function DepositHeader({ title, subtitle, topInset, onBack, onClose }: DepositHeaderProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.row(topInset)}>
      <HeaderButton
        icon="chevron-back"
        label={t('common.back', 'Back')}
        onPress={onBack}
        testID="funding.header.back"
      />
      <View style={styles.titles}>
        <Text variant="h2" fontWeight="bold" numberOfLines={1} accessibilityRole="header">
          {title}
        </Text>
        {subtitle ? (
          <Text variant="caption" color="secondary" numberOfLines={1}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      <HeaderButton
        icon="close"
        label={t('common.close', 'Close')}
        onPress={onClose}
        testID="funding.header.close"
      />
    </View>
  );
}

interface HeaderButtonProps {
  icon: string;
  label: string;
  onPress: () => void;
  testID: string;
}

function HeaderButton({ icon, label, onPress, testID }: HeaderButtonProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={styles.button}
      testID={testID}
    >
      <NativeIcon name={icon} size={responsiveSize(22)} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: (topInset: number) => ({
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: topInset + responsiveSize(64),
    paddingTop: topInset + responsiveSize(6),
    paddingHorizontal: theme.spacing.md,
  }),
  titles: { flex: 1, alignItems: 'center' },
  button: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
}));
