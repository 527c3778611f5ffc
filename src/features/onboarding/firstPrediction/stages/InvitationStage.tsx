import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { welcomeStyles } from './welcomeStyles';

/** Offers the prediction, and says what comes of it. */
export function InvitationStage({ budget }: { budget: string }) {
  const { colors } = useUnistyles().theme;
  const points = [
    { icon: 'help-circle-outline', text: 'Pick a question people trade today' },
    { icon: 'swap-horizontal-outline', text: 'Say Yes or No, then review it' },
    { icon: 'trophy-outline', text: 'If you’re right, the payout is yours' },
  ];
  return (
    <View style={styles.content}>
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.gift}>
        <NativeIcon name="gift-outline" size={32} color={colors.primaryContent} />
      </View>
      <View style={styles.texts}>
        <Text variant="display" accessibilityRole="header">
          Your first prediction is on us
        </Text>
        <Text variant="body" color="secondary">
          {`Nuvra pays $${budget} for it, fees included. You pay nothing.`}
        </Text>
      </View>
      <View style={welcomeStyles.card}>
        {points.map(({ icon, text }) => (
          <View key={icon} style={styles.point}>
            <NativeIcon name={icon} size={22} color={colors.typography} />
            <Text variant="bodySmall" style={styles.pointText}>
              {text}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { flexGrow: 1, justifyContent: 'center', gap: theme.spacing.xxl },
  gift: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.colors.primary,
  },
  texts: { gap: theme.spacing.sm },
  point: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  pointText: { flex: 1 },
}));
