import { type StyleProp, type TextStyle, View } from 'react-native';
import { useServerTime } from '@/core/serverClock';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { formatMarketCountdown } from './formatMarketCountdown';
import { priceMarketCardStyles as styles } from './priceMarketCardStyles';

interface MarketCountdownProps {
  /** In milliseconds since the epoch, by the server's clock. */
  endTime: number;
  /** The clock stands still without it. */
  active: boolean;
  style?: StyleProp<TextStyle>;
  /** Puts a dot and "Open" or "Ended" before the time. */
  showStatus?: boolean;
}

/** The time until a market expires. Its parts stand in the caller's row. */
export function MarketCountdown({ endTime, active, style, showStatus = false }: MarketCountdownProps) {
  const { t } = useTranslation();
  const now = useServerTime(active);
  const hasEnded = now >= endTime;
  return (
    <>
      {showStatus && (
        <View style={styles.statusCluster}>
          <View style={styles.statusDot(hasEnded)} />
          <Text variant="small" fontWeight="semiBold" style={styles.statusText}>
            {hasEnded ? t('countdown.ended', 'Ended') : t('countdown.open', 'Open')}
          </Text>
        </View>
      )}
      <Text
        variant="caption"
        fontWeight="bold"
        numberOfLines={1}
        adjustsFontSizeToFit
        accessibilityLabel={t('countdown.label', 'Time until expiry')}
        style={style}
      >
        {formatMarketCountdown((endTime - now) / 1000)}
      </Text>
    </>
  );
}
