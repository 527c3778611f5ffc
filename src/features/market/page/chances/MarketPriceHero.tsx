import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatBinaryChances, type MarketMove } from '@/core/markets/texts/priceTexts';
import { MarketSplitBar } from '@/features/cards/outcomes/MarketSplitBar';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

export interface MarketPriceHeroProps {
  overline?: string;
  value: string;
  label?: string;
  move?: MarketMove;
  /** The chance of Yes in a Yes/No market. With it, a bar shows both sides. */
  binaryYes?: number;
  testID?: string;
}

/** What the market thinks now, in one figure. */
export function MarketPriceHero({
  overline,
  value,
  label,
  move,
  binaryYes,
  testID = 'prediction.detail.priceHero',
}: MarketPriceHeroProps) {
  const isBinary = binaryYes !== undefined;
  return (
    <View testID={testID}>
      {overline ? (
        <Text variant="caption" testID={`${testID}.overline`}>
          {overline}
        </Text>
      ) : null}
      <View style={styles.row}>
        <View style={styles.figure}>
          <Text variant="balanceMega" testID={`${testID}.value`}>
            {value}
          </Text>
          {label ? (
            <Text
              variant="bodyLarge"
              fontWeight={isBinary ? 'regular' : 'semiBold'}
              color={isBinary ? 'secondary' : 'primary'}
              numberOfLines={2}
              testID={`${testID}.label`}
              style={styles.label}
            >
              {label}
            </Text>
          ) : null}
        </View>
        {move && (
          <Text
            variant="caption"
            fontWeight="semiBold"
            testID={`${testID}.move`}
            style={[styles.move, styles.ink(move.tone)]}
          >
            {move.text}
          </Text>
        )}
      </View>
      {isBinary && <Split yes={binaryYes} testID={`${testID}.split`} />}
    </View>
  );
}

function Split({ yes, testID }: { yes: number; testID: string }) {
  const { t } = useTranslation();
  const { up, down } = useUnistyles().theme.colors;
  const chances = formatBinaryChances(yes);
  return (
    <View style={styles.split}>
      <MarketSplitBar
        height={6}
        gap={6}
        segments={[
          { key: 'yes', weight: yes, color: up },
          { key: 'no', weight: 1 - yes, color: down },
        ]}
        testID={testID}
      />
      <View style={styles.legend}>
        <Text variant="caption" fontWeight="semiBold" style={styles.ink('up')}>
          {`${t('prediction.common.yes', 'Yes')} ${chances.yes}`}
        </Text>
        <Text variant="caption" fontWeight="semiBold" style={styles.ink('down')}>
          {`${t('prediction.common.no', 'No')} ${chances.no}`}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: theme.spacing.sm },
  figure: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: theme.spacing.sm,
  },
  label: { flexShrink: 1 },
  move: { marginBottom: 6 },
  ink: (tone: MarketMove['tone']) => ({
    ...tabularFigures,
    color: theme.colors[tone === 'flat' ? 'tertiaryText' : tone],
  }),
  split: { gap: 6, marginTop: theme.spacing.sm },
  legend: { flexDirection: 'row', justifyContent: 'space-between' },
}));
