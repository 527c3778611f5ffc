import { View } from 'react-native';
import { Surface } from '@/ui/display/Surface';
import { Shimmer } from '@/ui/motion/Shimmer';
import { SIDES } from '../orders/sides';
import { upOrDownListScreenStyles as styles } from './upOrDownListScreenStyles';

const PLACES = ['first', 'second', 'third'];

/** Cards that are on their way, with every part where the card will have it. */
export function RoundListSkeleton() {
  return (
    <View style={styles.skeletonList} testID="upOrDown.list.loading">
      {PLACES.map((place) => (
        <Surface key={place} style={styles.skeletonCard}>
          <View style={styles.skeletonHeader}>
            <Shimmer width={36} height={36} borderRadius={18} />
            <View style={styles.skeletonTitle}>
              <Shimmer width="60%" height={18} />
            </View>
            <Shimmer width={48} height={18} />
          </View>
          <View style={styles.skeletonMetrics}>
            <Shimmer width="45%" height={18} />
            <Shimmer width="40%" height={13} />
          </View>
          <View style={styles.skeletonQuotes}>
            {SIDES.map((side) => (
              <View key={side} style={styles.skeletonQuote}>
                <Shimmer height={44} borderRadius={12} />
              </View>
            ))}
          </View>
        </Surface>
      ))}
    </View>
  );
}
