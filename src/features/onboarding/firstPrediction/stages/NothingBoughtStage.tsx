import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { welcomeStyles as styles } from './welcomeStyles';

const TEXTS = {
  empty: {
    icon: 'compass-outline',
    title: 'A good first pick is worth the wait.',
    text: 'We’re refreshing the available markets. Your welcome prediction is still here. Check back soon.',
  },
  'no-fill': {
    icon: 'refresh-outline',
    title: 'That prediction didn’t go through.',
    text: 'No shares were bought. Your existing sponsored credit stays in your account. Review a fresh choice to use the available credit.',
  },
};

/** There was nothing to choose from, or nobody sold at the price. */
export function NothingBoughtStage({ stage }: { stage: keyof typeof TEXTS }) {
  const { colors } = useUnistyles().theme;
  const { icon, title, text } = TEXTS[stage];
  return (
    <>
      <View style={styles.statusTile}>
        <NativeIcon name={icon} size={26} color={colors.typography} />
      </View>
      <View aria-live="polite">
        <Text variant="title" accessibilityRole="header">
          {title}
        </Text>
      </View>
      <Text variant="body" color="secondary">
        {text}
      </Text>
    </>
  );
}
