import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useMarketsListContext } from './MarketsListContext';

/** Says that more markets are on their way, or keeps their place free. */
export function MarketsListFooter() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isFetchingNextPage } = useMarketsListContext();
  return (
    <View style={styles.footer}>
      {isFetchingNextPage && (
        <>
          <ActivityIndicator color={colors.primary} />
          <Text variant="bodySmall" color="secondary">
            {t('prediction.discovery.loadingMore', 'Loading more markets')}
          </Text>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
    minHeight: 64,
  },
}));
