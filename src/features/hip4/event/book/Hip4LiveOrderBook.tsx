import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getSpread } from '../bookLevels';
import { formatEventPrice } from '../eventTexts';
import { BookSide, type SelectLevel, SideHeader } from './BookSide';
import { DepthBars } from './DepthBars';
import type { OutcomeBook } from './useOutcomeBook';

interface Hip4LiveOrderBookProps {
  book: OutcomeBook;
  /** YES first. */
  sideNames: readonly [string, string];
  yesPrice: number;
  noPrice: number;
  onSelectLevel: SelectLevel;
}

const ROWS = 6;

/** What people offer for both sides of one outcome. A press on a price trades at it. */
export function Hip4LiveOrderBook({
  book,
  sideNames,
  yesPrice,
  noPrice,
  onSelectLevel,
}: Hip4LiveOrderBookProps) {
  const { t } = useTranslation();
  const { up, down, secondaryText } = useUnistyles().theme.colors;
  const { state, yes, no, missing, retry } = book;
  const spread = getSpread(yes) ?? getSpread(no);
  const [yesName, noName] = [sayOutcome(sideNames[0], t), sayOutcome(sideNames[1], t)];
  return (
    <View testID="hip4.book" style={styles.panel}>
      <View style={styles.header}>
        <View style={styles.title}>
          <SideHeader label={yesName} price={yesPrice} color={up} />
        </View>
        {spread !== undefined && (
          <View style={styles.pill}>
            <Text variant="small" color="secondary" numberOfLines={1} style={styles.spread}>
              {t('hip4.book.spread', '{{spread}} spread', { spread: formatEventPrice(spread) })}
            </Text>
          </View>
        )}
        <View style={styles.title}>
          <SideHeader label={noName} price={noPrice} color={down} align="right" />
        </View>
      </View>
      {state === 'ready' ? (
        <View style={styles.grid}>
          <BookSide side="YES" name={yesName} {...yes} rowCount={ROWS} color={up} onPress={onSelectLevel} />
          <DepthBars rowCount={ROWS} yesBook={yes} noBook={no} yesColor={up} noColor={down} />
          <BookSide
            side="NO"
            name={noName}
            {...no}
            rowCount={ROWS}
            color={down}
            align="right"
            onPress={onSelectLevel}
          />
        </View>
      ) : (
        <View style={styles.state}>
          {state === 'loading' ? (
            <ActivityIndicator
              color={secondaryText}
              accessibilityLabel={t('hip4.book.loading', 'Loading order book')}
            />
          ) : state === 'empty' ? (
            <Text variant="bodySmall" color="secondary" align="center">
              {t('hip4.book.empty', 'No orders in the book')}
            </Text>
          ) : (
            <RetryNotice
              message={t('hip4.book.unavailable', 'The order book is unavailable right now.')}
              onRetry={() => retry?.()}
              testID="hip4.book.unavailable"
            />
          )}
        </View>
      )}
      {state === 'ready' && missing && (
        <Text variant="caption" align="center">
          {t('hip4.book.sideUnavailable', 'The {{side}} book is unavailable right now.', {
            side: missing === 'YES' ? yesName : noName,
          })}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    gap: theme.spacing.sm,
    padding: theme.spacing.sm,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  title: { flex: 1, minWidth: 0 },
  pill: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  spread: { ...tabularFigures },
  grid: { flexDirection: 'row', alignItems: 'flex-end', gap: theme.spacing.xs },
  state: { minHeight: 150, alignItems: 'center', justifyContent: 'center', padding: theme.spacing.lg },
}));
