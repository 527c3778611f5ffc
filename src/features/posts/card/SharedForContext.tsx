import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

/** Says that a note is no call on the market. */
export function SharedForContext() {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.row}>
      <NativeIcon name="document-text-outline" size={sizes.iconSm} color={colors.secondaryText} />
      <Text variant="caption" color="secondary" style={styles.text}>
        {t('social.market.context', 'Shared for context · Not scored as a call')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  text: { flexShrink: 1 },
}));
