import { ActivityIndicator, ScrollView, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { ExploreMarkets } from './stages/WelcomeFooter';
import { WelcomeHeader } from './stages/WelcomeHeader';
import { welcomeStyles as styles } from './stages/welcomeStyles';

export interface WelcomeStatusProps {
  title: string;
  message: string;
  detail?: string;
  /** Something is awaited. */
  busy?: boolean;
  /** What else can be done than leaving. */
  action?: { title: string; onPress: () => void };
  onExit: () => void;
}

/** Stands in for the first prediction while there is none to make. */
export function WelcomeStatus({ title, message, detail, busy = false, action, onExit }: WelcomeStatusProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.screen} testID="welcome.status">
      <WelcomeHeader onClose={onExit} />
      <ScrollView
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={[styles.body, styles.centred]}
      >
        <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.statusTile}>
          {busy ? (
            <ActivityIndicator color={colors.typography} />
          ) : (
            <NativeIcon name="gift-outline" size={26} color={colors.typography} />
          )}
        </View>
        <View aria-live="polite">
          <Text variant="heading" align="center" accessibilityRole="header">
            {title}
          </Text>
        </View>
        <Text variant="bodySmall" color="secondary" align="center">
          {message}
        </Text>
        {detail ? (
          <Text variant="bodySmall" align="center">
            {detail}
          </Text>
        ) : null}
      </ScrollView>
      <View style={styles.footer}>
        <ExploreMarkets onPress={onExit} />
        {action && (
          <Button variant="ghost" size="full" onPress={action.onPress} testID="welcome.status.action">
            {action.title}
          </Button>
        )}
      </View>
    </View>
  );
}
