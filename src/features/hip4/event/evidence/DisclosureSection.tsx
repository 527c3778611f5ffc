import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface DisclosureSectionProps {
  title: string;
  summary: string;
  icon: string;
  expanded: boolean;
  /** What a press does, in words. */
  actionLabel: string;
  onPress(): void;
  children: ReactNode;
  testID?: string;
}

/** A section that shows its gist, and the rest on a press. */
export function DisclosureSection({
  title,
  summary,
  icon,
  expanded,
  actionLabel,
  onPress,
  children,
  testID,
}: DisclosureSectionProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View testID={testID} style={styles.section}>
      <MotionPressable
        feedback="row"
        role="button"
        aria-label={actionLabel}
        accessibilityState={{ expanded }}
        onPress={onPress}
        testID={testID && `${testID}.toggle`}
        style={styles.header}
      >
        <NativeIcon name={icon} size={17} color={colors.typography} />
        <Text variant="body" fontWeight="semiBold">
          {title}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={1} align="right" style={styles.summary}>
          {summary}
        </Text>
        <NativeIcon name={expanded ? 'chevron-up' : 'chevron-down'} size={16} color={colors.secondaryText} />
      </MotionPressable>
      {expanded && <View style={styles.content}>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { borderTopWidth: theme.border.width, borderTopColor: theme.border.color },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: theme.layout.controlMinHeight,
  },
  summary: { flex: 1, ...tabularFigures },
  content: { paddingBottom: theme.spacing.lg },
}));
