import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { openInfoDetailSheet } from '@/frame/sheets/presentSheet';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import {
  buildTerminalMarketSections,
  getNegRiskMoneylineLabel,
  marketsOfItem,
  type TerminalMarketSection,
} from '../sections';
import { ExactScorePicker } from './ExactScorePicker';
import { isExactScoreItem } from './exactScores';
import { LineMarketTable, MAX_LISTED_LINES } from './LineMarketTable';
import { LinePicker } from './LinePicker';
import { buildLineEntries } from './lineEntries';
import { MarketListItemRow } from './MarketListItemRow';
import { isResultMarket } from './MarketRowItem';
import { getMarketSectionInfo, type SectionInfo } from './sectionInfo';
import type { TerminalSelection } from './selection';
import { getSelectorGroups } from './teamScope';

export interface MarketRowsProps extends Omit<TerminalSelection, 'selectedSide'> {
  markets: readonly SportsMarket[];
  game: HubGame;
  selectedSide?: TerminalSelection['selectedSide'];
}

/** A game's markets, by kind. */
export function MarketRows({ markets, game, selectedSide = 'YES', ...rest }: MarketRowsProps) {
  return (
    <View style={styles.list}>
      {buildTerminalMarketSections(markets, game).map((section) => (
        <MarketSectionRow
          key={section.id}
          {...rest}
          section={section}
          game={game}
          selectedSide={selectedSide}
        />
      ))}
    </View>
  );
}

interface MarketSectionRowProps extends TerminalSelection {
  section: TerminalMarketSection;
  game: HubGame;
}

/** One kind of market under its heading. */
export function MarketSectionRow({ section, game, ...selection }: MarketSectionRowProps) {
  const info = getMarketSectionInfo(section, game);
  return (
    <View style={styles.section} testID={`sports.section.${section.id}`}>
      <View style={styles.heading}>
        <Text variant="body" fontWeight="semiBold" accessibilityRole="header" style={styles.title}>
          {section.title}
        </Text>
        {info && <SectionInfoButton info={info} />}
      </View>
      <SectionBody {...selection} section={section} game={game} />
    </View>
  );
}

/** Lines to slide through when there are many, a table when there are few, rows for everything else. */
function SectionBody({ section, game, ...selection }: MarketSectionRowProps) {
  const { t } = useTranslation();
  const hasLargeText = useHasLargeText();
  const shared = { ...selection, game, presentation: 'card' } as const;
  if (section.usesSelector) {
    const groups = getSelectorGroups(section, game);
    const lineCount = groups.reduce((sum, { items }) => sum + buildLineEntries(items).length, 0);
    // A team's lines keep the team's name over them.
    const isOneScale = groups.every(({ id }) => id === 'lines');
    const Lines = isOneScale && lineCount > MAX_LISTED_LINES ? LinePicker : LineMarketTable;
    return <Lines {...shared} section={section} />;
  }
  const scores = section.items.filter(isExactScoreItem).flatMap(marketsOfItem);
  const others = section.items.filter((item) => !isExactScoreItem(item));
  const areResults = others.every((item) => item.type === 'market' && isResultMarket(item.market));
  const needsLine = (market: SportsMarket) => TOO_LONG_WORD.test(getNegRiskMoneylineLabel(market, game, t));
  const areStacked = areResults && (hasLargeText || others.flatMap(marketsOfItem).some(needsLine));
  return (
    <>
      {scores.length > 0 && <ExactScorePicker {...selection} markets={scores} game={game} />}
      {others.length > 0 && (
        <View style={areResults ? styles.results : styles.rows}>
          {others.map((item, index) => (
            <View
              key={item.id}
              style={
                areResults ? [styles.result, areStacked && styles.wholeLine] : index > 0 && styles.separated
              }
            >
              <MarketListItemRow
                {...shared}
                item={item}
                sectionTitle={section.title}
                hideTitle={areResults}
              />
            </View>
          ))}
        </View>
      )}
    </>
  );
}

/** It would break in a third of a narrow phone's width. */
const TOO_LONG_WORD = /[^\s-]{10}/;

/** Opens the explanation of a kind of market. */
export function SectionInfoButton({ info }: { info: SectionInfo }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={t('sports.help.explain', 'Explain {{title}}', { title: info.title })}
      hitSlop={10}
      onPress={() => {
        haptics.select();
        void openInfoDetailSheet(info);
      }}
      testID="sports.section.info"
    >
      <NativeIcon name="information-circle-outline" size={responsiveSize(15)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  list: { gap: theme.layout.cardStackGap },
  section: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.colors.surface1,
  },
  heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  title: { flexShrink: 1 },
  rows: { gap: theme.spacing.md },
  /** Beside each other, as many as fit. */
  results: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  result: { flexGrow: 1, flexBasis: '30%' },
  wholeLine: { flexBasis: '100%' },
  separated: {
    paddingTop: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
}));
