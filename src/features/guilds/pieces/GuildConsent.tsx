import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GUILD_CONSENT } from '@/core/social/guilds/guildRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface GuildConsentProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  testID?: string;
}

/** What belonging to a clan makes public, and the box that agrees to it. */
export function GuildConsent({ checked, onChange, disabled = false, testID }: GuildConsentProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.consent}>
      <Text variant="caption" color="secondary">
        {GUILD_CONSENT}
      </Text>
      <MotionPressable
        feedback="row"
        disabled={disabled}
        onPress={() => onChange(!checked)}
        accessibilityRole="checkbox"
        accessibilityLabel="Agree to clan performance sharing"
        accessibilityState={{ checked }}
        testID={testID}
        style={styles.row}
      >
        <View style={[styles.box, checked && styles.checked]}>
          {checked && <NativeIcon name="checkmark" size={13} color={colors.primaryContent} />}
        </View>
        <Text variant="caption" style={styles.label}>
          I agree to share my membership and tracked performance.
        </Text>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  consent: { gap: theme.spacing.sm },
  row: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
  },
  box: {
    width: 21,
    height: 21,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: theme.colors.secondaryText,
    borderRadius: 6,
  },
  checked: { borderColor: theme.colors.primary, backgroundColor: theme.colors.primary },
  label: { flex: 1 },
}));
