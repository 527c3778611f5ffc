import { type ComponentRef, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { MarketThesisPrompt } from '@/features/chat/talk/MarketThesisPrompt';
import { TraderTalkSection } from '@/features/chat/talk/TraderTalkSection';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetOpen, useSheetPayload } from '@/frame/sheets/sheetStore';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SectionTabs } from '@/ui/sheets/SectionTabs';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import {
  MARKET_ACTIVITY_TABS,
  type MarketActivitySheetPayload,
  type MarketActivityTab,
} from '../activitySheet';
import { ActivityBookTab } from './ActivityBookTab';
import { ActivityHoldersTab } from './ActivityHoldersTab';
import { ActivityTradesTab } from './ActivityTradesTab';

/** What goes on in one market: its order book, its latest trades, its largest holders and their takes. */
export function PredictionMarketActivitySheet({ onClose, scrollRef }: SheetControls) {
  const payload = useSheetPayload(SHEET_IDS.PREDICTION_MARKET_ACTIVITY);
  const isOpen = useSheetOpen(SHEET_IDS.PREDICTION_MARKET_ACTIVITY);
  if (!payload) return null;
  return (
    <MarketActivitySheetBody
      key={`${payload.conditionId ?? ''}:${payload.openedAt}`}
      {...{ payload, isOpen, onClose, scrollRef }}
    />
  );
}

interface BodyProps {
  payload: MarketActivitySheetPayload;
  isOpen: boolean;
}

function MarketActivitySheetBody({ payload, isOpen, onClose, scrollRef }: BodyProps & SheetControls) {
  const { t } = useTranslation();
  const paddingBottom = useBottomSafeArea() + useUnistyles().theme.spacing.xxl;
  const [tab, setTab] = useState(payload.initialTab ?? 'book');
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  const showTab = (key: string) => {
    setTab(key as MarketActivityTab);
    // The tabs share one scroll area, because the native sheet holds on to it.
    scroll.current?.scrollTo({ y: 0, animated: false });
  };
  const labels: Record<MarketActivityTab, string> = {
    book: t('market.activity.book', 'Book'),
    trades: t('sports.depth.trades', 'Trades'),
    holders: t('market.activity.holders', 'Holders'),
    takes: t('market.activity.takes', 'Takes'),
  };
  return (
    <View style={styles.filling} testID="prediction.activity.sheet">
      <SheetHeader
        title={t('portfolio.tab.activity', 'Activity')}
        subtitle={[payload.marketTitle, payload.outcomeLabel && sayOutcome(payload.outcomeLabel, t)]
          .filter(Boolean)
          .join(' · ')}
        onClose={onClose}
        testID="prediction.activity.header"
      />
      <View style={styles.tabs}>
        <SectionTabs
          items={MARKET_ACTIVITY_TABS.map((one) => ({ ...one, label: labels[one.key] }))}
          activeKey={tab}
          onChange={showTab}
          scrollable={false}
          swipeEnabled={false}
          testID="prediction.activity.tabs"
        />
      </View>
      <ScrollView
        ref={(view) => {
          scroll.current = view;
          scrollRef?.(view);
        }}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.filling}
      >
        <View style={[styles.content, { paddingBottom }]}>
          <ActiveTab
            tab={tab}
            payload={payload}
            isOpen={isOpen}
            onFieldLayout={() => scroll.current?.scrollToEnd()}
          />
        </View>
      </ScrollView>
    </View>
  );
}

const closeSheet = () => dismissSheet(SHEET_IDS.PREDICTION_MARKET_ACTIVITY);

function ActiveTab({
  tab,
  payload,
  isOpen,
  onFieldLayout,
}: BodyProps & { tab: MarketActivityTab; onFieldLayout: () => void }) {
  const { t } = useTranslation();
  const { platform, conditionId, yesTokenId, noTokenId, yesMid, yesPrice, noPrice } = payload;
  switch (tab) {
    case 'book':
      return (
        <ActivityBookTab
          {...{ platform, conditionId, yesTokenId, noTokenId, yesMid }}
          enabled={isOpen}
          onSelectLevel={payload.onSelectBookLevel}
        />
      );
    case 'trades':
      return <ActivityTradesTab {...{ platform, conditionId }} enabled={isOpen} />;
    case 'holders':
      return (
        <ActivityHoldersTab {...{ conditionId, yesTokenId, noTokenId, yesPrice, noPrice }} enabled={isOpen} />
      );
    case 'takes':
      return (
        <View testID="prediction.activity.takes">
          <MarketThesisPrompt
            {...payload.thesis}
            title={t('market.takes.title', 'Have a take on this market?')}
            actionLabel={t('market.takes.action', 'Post a take')}
            onNavigate={closeSheet}
          />
          <TraderTalkSection
            candidate={payload.traderTalkCandidate}
            presentation="market-detail"
            showHeader={false}
            enabled={isOpen}
            onNavigate={closeSheet}
            onFieldLayout={onFieldLayout}
          />
        </View>
      );
  }
}

const styles = StyleSheet.create((theme) => ({
  filling: { flex: 1 },
  tabs: {
    marginTop: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
    borderBottomWidth: 0.5,
    borderBottomColor: theme.semanticColors.separator.subtle,
  },
  content: { paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
