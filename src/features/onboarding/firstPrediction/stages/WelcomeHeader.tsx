import { View } from 'react-native';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text/Text';
import { welcomeStyles as styles } from './welcomeStyles';

/** The top of these screens, and of those that take their place. */
export function WelcomeHeader({ onBack, onClose }: { onBack?: () => void; onClose: () => void }) {
  return (
    <View style={[styles.header, onBack && styles.headerWithBack]}>
      {onBack && (
        <Button
          variant="ghost"
          size="small"
          leftIcon={{ name: 'chevron-back', size: 22 }}
          accessibilityLabel="Back to predictions"
          onPress={onBack}
          testID="welcome.back"
        />
      )}
      <Text variant="bodySmall" color="secondary" style={styles.title}>
        First prediction
      </Text>
      <Button
        variant="ghost"
        size="small"
        leftIcon={{ name: 'close', size: 22 }}
        accessibilityLabel="Close welcome prediction"
        onPress={onClose}
        testID="welcome.close"
      />
    </View>
  );
}
