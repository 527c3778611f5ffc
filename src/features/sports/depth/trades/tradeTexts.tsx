import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/text/Text';
import { tradesPanelStyles as styles } from './tradesPanelStyles';

/** The smallest pieces that the trades panel is drawn with. */

export const TradeSideDot = ({ color }: { color: string }) => (
  <View style={[styles.dot, { backgroundColor: color }]} />
);

export const TradeMutedText = ({
  children,
  numberOfLines,
}: {
  children: ReactNode;
  numberOfLines?: number;
}) => (
  <Text variant="small" color="secondary" numberOfLines={numberOfLines}>
    {children}
  </Text>
);

export const TradePriceText = ({ children, color }: { children: ReactNode; color: string }) => (
  <Text variant="small" fontWeight="semiBold" style={[styles.figures, { color }]}>
    {children}
  </Text>
);

export const TradeSizeText = ({ children }: { children: ReactNode }) => (
  <Text variant="body" fontWeight="bold" style={styles.figures}>
    {children}
  </Text>
);

export const TradeOutcomeText = ({ children }: { children: ReactNode }) => (
  <Text variant="body" fontWeight="semiBold" numberOfLines={1} style={styles.title}>
    {children}
  </Text>
);

export const TradeDivider = () => <View style={styles.divider} />;
