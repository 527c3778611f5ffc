import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { CustomWalletLookup, type CustomWalletLookupProps } from './CustomWalletLookup';

export interface TradersLookupHeaderProps extends Partial<CustomWalletLookupProps> {
  title?: string;
}

/** Stands above lists of traders: what they are, and the way to any other wallet. */
export function TradersLookupHeader({
  title,
  onFilterPress,
  isFilterActive = false,
  filterCount = 0,
  typed,
}: TradersLookupHeaderProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.header}>
      <View style={styles.title}>
        <NativeIcon name="people-outline" size={sizes.iconMd} color={colors.primary} />
        <Text variant="h2" fontWeight="bold" accessibilityRole="header" style={styles.text}>
          {title ?? t('trader.lookup.title', 'Explore Hot Traders')}
        </Text>
      </View>
      <CustomWalletLookup
        onFilterPress={onFilterPress}
        isFilterActive={isFilterActive}
        filterCount={filterCount}
        typed={typed}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { gap: theme.spacing.md, paddingTop: theme.spacing.sm, paddingBottom: theme.spacing.lg },
  title: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  text: { flex: 1 },
}));
