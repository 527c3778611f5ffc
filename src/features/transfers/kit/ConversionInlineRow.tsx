import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { TokenImage } from '@/ui/display/TokenImage';
import { useHasLargeText } from '@/ui/layout/largeText';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

export interface ConversionEndpoint {
  asset: {
    /** Its chain's key. */
    chainId?: string;
    logoURI?: string;
    /** Its letters stand in for a missing logo. */
    symbol?: string;
  };
  /** As the caller formatted it. */
  amountText: string;
  captionText?: string;
}

/** One asset that turns into another. */
export function ConversionInlineRow({ from, to }: { from: ConversionEndpoint; to: ConversionEndpoint }) {
  // Side by side, large figures would be broken in two.
  const isStacked = useHasLargeText();
  return (
    <View style={[styles.card, isStacked && styles.stacked]}>
      <Endpoint endpoint={from} />
      <ConversionIcon name="swap-horizontal" />
      <Endpoint endpoint={to} isReceived />
    </View>
  );
}

function Endpoint({ endpoint, isReceived = false }: { endpoint: ConversionEndpoint; isReceived?: boolean }) {
  const { asset, amountText, captionText } = endpoint;
  return (
    <View style={styles.endpoint}>
      <TokenImage
        size={32}
        symbol={asset.symbol}
        chainID={asset.chainId}
        logoURI={asset.logoURI}
        verified={false}
      />
      <View style={styles.texts}>
        <Text variant="body">{amountText}</Text>
        {captionText ? (
          <Text variant="caption" color={isReceived ? 'success' : 'secondary'}>
            {captionText}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

interface ConversionIconProps {
  name: string;
  /** Six hexadecimal digits; the theme's primary colour unless said otherwise. */
  color?: string;
  backgroundOpacity?: number;
  size?: number;
}

/** A glyph on a round ground of its own colour. */
export function ConversionIcon({ name, color, backgroundOpacity = 0.2, size = 16 }: ConversionIconProps) {
  const { colors } = useUnistyles().theme;
  const tint = color ?? colors.primary;
  return (
    <View style={[styles.badge, { backgroundColor: withAlpha(tint, backgroundOpacity) }]}>
      <NativeIcon name={name} size={size} color={tint} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.sm,
    padding: responsiveSize(theme.spacing.md),
    borderRadius: responsiveSize(theme.radius.lg),
    borderCurve: 'continuous',
    backgroundColor: theme.colors.surface2,
  },
  stacked: { flexDirection: 'column', alignItems: 'flex-start' },
  endpoint: { flexShrink: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flexShrink: 1, minWidth: 0, gap: 2 },
  badge: {
    width: responsiveSize(36),
    height: responsiveSize(36),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
}));
