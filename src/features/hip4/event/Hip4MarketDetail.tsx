import { type ComponentRef, useRef, useState } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isFiniteNumber } from '@/core/records';
import { useTitleCollapse } from '@/features/market/page/useTitleCollapse';
import { useTranslation } from '@/ui/language';
import { EventDock } from './EventDock';
import { EventEvidence, OutcomeDepth } from './EventEvidence';
import { EventHeader } from './EventHeader';
import { ClosureNotice, EventLead } from './EventLead';
import { formatCompactDollars, formatDayChange } from './eventTexts';
import type { EvidenceTab } from './evidence/Hip4EvidenceTabs';
import { Stat } from './evidence/Stat';
import { OutcomeList } from './outcomes/OutcomeList';
import { Hip4UpDownOverview } from './overview/Hip4UpDownOverview';
import { describePriceRule } from './rulesText';
import { type MarketDetail, type MarketDetailInput, useMarketDetail } from './useMarketDetail';

/** One event of the exchange in full: how it stands, what people offer and hold, and the buttons that trade it. */
export function Hip4MarketDetail(input: MarketDetailInput) {
  const detail = useMarketDetail(input);
  const { event, layout, market, isActive, chosenId, choose, closure, isOver } = detail;
  const { layout: measures, spacing } = useUnistyles().theme;
  const { progress, onScroll, onTitleLayout } = useTitleCollapse();
  const scroll = useRef<ComponentRef<typeof Animated.ScrollView>>(null);
  const evidenceTop = useRef(0);
  const [selectedTab, selectTab] = useState<EvidenceTab>(input.side ? 'position' : 'depth');

  function showBookOf(outcomeId: number): void {
    choose(outcomeId);
    selectTab('depth');
    scroll.current?.scrollTo({ y: evidenceTop.current });
  }

  return (
    <>
      <EventHeader detail={detail} scrollProgress={progress} />
      <Animated.ScrollView
        ref={scroll}
        onScroll={onScroll}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{
          gap: spacing.xl,
          paddingTop: spacing.sm,
          paddingBottom: spacing.xxl,
          paddingHorizontal: measures.pageGutter,
        }}
        testID="hip4.detail.scroll"
      >
        {layout.hasOverview && layout.price ? (
          <Hip4UpDownOverview
            market={layout.price}
            isActive={isActive}
            rule={describePriceRule(event) ?? ''}
            depth={!closure && <OutcomeDepth detail={detail} />}
            endNotice={closure && <ClosureNotice closure={closure} market={market} isSeveral={false} />}
            onTitleLayout={onTitleLayout}
          />
        ) : (
          <EventLead detail={detail} onTitleLayout={onTitleLayout} />
        )}
        {layout.isSeveral && (
          <OutcomeList
            event={event}
            chosenId={chosenId}
            isOver={isOver}
            onSelect={choose}
            onOrderBookPress={showBookOf}
          />
        )}
        {!layout.hasOverview && <Statistics detail={detail} />}
        <View
          onLayout={({ nativeEvent }) => {
            evidenceTop.current = nativeEvent.layout.y;
          }}
        >
          <EventEvidence detail={detail} selectedTab={selectedTab} onSelectTab={selectTab} />
        </View>
      </Animated.ScrollView>
      <EventDock detail={detail} />
    </>
  );
}

function Statistics({ detail: { event, facts } }: { detail: MarketDetail }) {
  const { t } = useTranslation();
  const { up, down } = useUnistyles().theme.colors;
  const { bookDepth, change } = facts;
  return (
    <View testID="hip4.account" style={styles.statistics}>
      <Stat label={t('hip4.stats.volume', 'Volume')} value={formatCompactDollars(event.totalVolume24h)} />
      <Stat label={t('hip4.stats.depth', 'Book depth')} value={formatCompactDollars(bookDepth)} />
      <Stat
        label={t('hip4.stats.day', '24h')}
        value={formatDayChange(change)}
        valueColor={isFiniteNumber(change) ? (change >= 0 ? up : down) : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  statistics: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.md },
}));
