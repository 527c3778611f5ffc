import { View } from 'react-native';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { tradeBarStyles as styles } from './tradeBarStyles';

interface TradeFigure {
  label: string;
  value: string;
  color?: string;
}

/** Figures side by side, each under its name. */
export function TradeFigures({ figures }: { figures: readonly TradeFigure[] }) {
  return (
    <View style={styles.row}>
      {figures.map(({ label, value, color }) => (
        <View key={label} style={styles.stat}>
          <Text variant="caption" color="secondary">
            {label}
          </Text>
          <Text variant="body" fontWeight="semiBold" style={[tabularFigures, color ? { color } : undefined]}>
            {value}
          </Text>
        </View>
      ))}
    </View>
  );
}

/** The same one below the other, for what few people look at. */
export function TradeDetails({ details }: { details: readonly TradeFigure[] }) {
  return details.map(({ label, value }) => (
    <View key={label} style={styles.detail}>
      <Text variant="caption" color="secondary">
        {label}
      </Text>
      <Text variant="caption" style={tabularFigures}>
        {value}
      </Text>
    </View>
  ));
}
