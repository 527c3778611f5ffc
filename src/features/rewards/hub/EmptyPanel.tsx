import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { panelStyles } from './panelStyles';

interface EmptyPanelProps {
  icon: string;
  title: string;
  description: string;
  /** For use inside another panel. */
  compact?: boolean;
}

/** Stands where a section of the season has nothing to show yet. */
export function EmptyPanel({ icon, title, description, compact = false }: EmptyPanelProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.content, compact ? styles.compact : [panelStyles.panel, styles.standalone]]}>
      <NativeIcon
        family="MaterialCommunityIcons"
        name={icon}
        size={responsiveSize(24)}
        color={colors.secondaryText}
      />
      <Text variant="body" fontWeight="bold" align="center" style={styles.copy}>
        {title}
      </Text>
      <Text variant="caption" color="secondary" align="center" style={styles.copy}>
        {description}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { alignItems: 'center', gap: theme.spacing.xs },
  standalone: { padding: theme.spacing.xxl },
  compact: { paddingVertical: theme.spacing.xl },
  copy: { maxWidth: responsiveSize(260) },
}));
