import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface SectionHeaderProps {
  title: string;
  subtitle?: string;
  size?: 'medium' | 'small';
  /** Gives way to the action, where there is one. */
  trailing?: string;
  actionLabel?: string;
  onActionPress?: () => void;
  testID?: string;
}

/** The heading of a section, with a note or a link at its end. */
export function SectionHeader({
  title,
  subtitle,
  size = 'medium',
  trailing,
  actionLabel,
  onActionPress,
  testID,
}: SectionHeaderProps) {
  const { colors } = useUnistyles().theme;
  const isSmall = size === 'small';
  return (
    <View testID={testID} style={styles.row}>
      <View style={styles.titles}>
        <Text
          variant={isSmall ? 'bodySmall' : 'h3'}
          fontWeight={isSmall ? 'semiBold' : 'bold'}
          accessibilityRole="header"
          numberOfLines={2}
        >
          {title}
        </Text>
        {subtitle ? (
          <Text variant="caption" color="tertiary" numberOfLines={2}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {actionLabel && onActionPress ? (
        <MotionPressable
          role="button"
          aria-label={actionLabel}
          hitSlop={8}
          onPress={onActionPress}
          testID={testID && `${testID}.action`}
          style={styles.action}
        >
          <Text variant="bodySmall" fontWeight="semiBold">
            {actionLabel}
          </Text>
          <NativeIcon name="chevron-forward" size={14} color={colors.secondaryText} />
        </MotionPressable>
      ) : trailing ? (
        <Text
          variant="caption"
          color="secondary"
          align="right"
          numberOfLines={3}
          testID={testID && `${testID}.trailing`}
          style={styles.trailing}
        >
          {trailing}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  titles: { flex: 1, minWidth: 0, gap: 2 },
  action: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  trailing: { flexShrink: 0, maxWidth: '55%', ...tabularFigures },
}));
