import { type ReactNode, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { clamp } from '@/core/markets/numbers';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { Text } from '@/ui/text/Text';

interface CardCarouselProps<Item> {
  title: string;
  /** `place` is that of the card in view, from 0. */
  caption: (place: number) => string;
  accessibilityLabel: string;
  items: readonly Item[];
  children: (item: Item) => ReactNode;
  /** One swipe moves one card at most. */
  oneAtATime?: boolean;
  testID: string;
}

const getCardWidth = (appWidth: number) => Math.min(344, Math.max(276, appWidth - 64));

/** Cards side by side under a heading. The next one peeps in. */
export function CardCarousel<Item extends { id: string }>({
  title,
  caption,
  accessibilityLabel,
  items,
  children,
  oneAtATime = false,
  testID,
}: CardCarouselProps<Item>) {
  const { theme } = useUnistyles();
  const cardWidth = getCardWidth(useAppDimensions().width);
  const interval = cardWidth + theme.spacing.sm;
  const [place, setPlace] = useState(0);
  return (
    <View style={styles.carousel} testID={testID}>
      <View style={styles.heading}>
        <View style={styles.texts}>
          <Text variant="body" fontWeight="bold" color="primary" accessibilityRole="header">
            {title}
          </Text>
          <Text variant="caption" color="secondary">
            {caption(clamp(place, 0, items.length - 1))}
          </Text>
        </View>
        {items.length > 1 && (
          <NativeIcon
            sf="arrow.left.and.right"
            name="swap-horizontal"
            size={15}
            color={theme.colors.secondaryText}
          />
        )}
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        accessibilityLabel={accessibilityLabel}
        decelerationRate="fast"
        snapToInterval={interval}
        snapToAlignment="start"
        disableIntervalMomentum={oneAtATime}
        // Browsers never tell that a swipe has come to rest.
        onScroll={({ nativeEvent }) => setPlace(Math.round(nativeEvent.contentOffset.x / interval))}
        scrollEventThrottle={16}
        contentContainerStyle={styles.cards}
        testID={`${testID}.cards`}
      >
        {items.map((item) => (
          <View key={item.id} style={{ width: cardWidth }}>
            {children(item)}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  carousel: { gap: theme.spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  texts: { flex: 1, minWidth: 0 },
  cards: { gap: theme.spacing.sm },
}));
