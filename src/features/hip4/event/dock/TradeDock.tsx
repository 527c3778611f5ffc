import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { Button } from '@/ui/controls/Button';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { formatEventPrice } from '../eventTexts';

interface TradeDockProps {
  /** Taller, with round corners, for a page that says all that the context would. */
  isLarge: boolean;
  context?: ReactNode;
  /** Without them nothing can be bought at the moment. */
  sides?: readonly { side: Hip4SideName; label: string; price: number }[];
  onBuy(side: Hip4SideName): void;
}

/** Above this size of the system's text, two labels no longer fit side by side. */
const LARGEST_SIDE_BY_SIDE = 1.3;

/** The buttons that trade, always in reach. */
export function TradeDock({ isLarge, context, sides, onBuy }: TradeDockProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { fontScale } = useAppDimensions();
  const { bottom } = useAppSafeAreaInsets();
  return (
    <View
      testID="hip4.trade.active"
      style={[styles.dock, !isLarge && styles.attached, { paddingBottom: bottom + (sides ? 8 : 16) }]}
    >
      <GlassSurface
        intensity={60}
        fallbackColor={colors.cardBackground}
        style={[styles.surface, isLarge && styles.large]}
      >
        {context}
        {sides && (
          <View style={[styles.buttons, fontScale > LARGEST_SIDE_BY_SIDE && styles.stacked]}>
            {sides.map(({ side, label, price }) => {
              const cents = formatEventPrice(price);
              const isYes = side === 'YES';
              return (
                <Button
                  key={side}
                  variant={isYes ? 'success' : 'danger'}
                  size={isLarge ? 'large' : 'medium'}
                  leftIcon={{ name: isYes ? 'trending-up' : 'trending-down' }}
                  accessibilityLabel={t('hip4.dock.review', 'Review {{label}} at {{price}}', {
                    label,
                    price: cents,
                  })}
                  onPress={() => onBuy(side)}
                  testID={`hip4.dock.buy.${side}`}
                  style={fontScale <= LARGEST_SIDE_BY_SIDE && styles.half}
                >
                  {`${label} · ${cents}`}
                </Button>
              );
            })}
          </View>
        )}
      </GlassSurface>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  dock: { paddingTop: theme.spacing.sm, paddingHorizontal: theme.layout.pageGutter },
  attached: {
    borderTopWidth: 0.5,
    borderTopColor: theme.semanticColors.separator.subtle,
    backgroundColor: theme.colors.cardBackground,
  },
  surface: { gap: theme.spacing.sm },
  large: { padding: 8, borderRadius: 32, borderCurve: 'continuous' },
  buttons: { flexDirection: 'row', gap: theme.spacing.sm },
  stacked: { flexDirection: 'column' },
  half: { flex: 1, paddingHorizontal: theme.spacing.sm },
}));
