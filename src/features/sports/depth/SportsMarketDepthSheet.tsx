import { type ComponentRef, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { SegmentedControl } from '@/ui/controls/segments/SegmentedControl';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { OrderBookTab } from './OrderBookTab';
import { TradesPanel } from './trades/TradesPanel';

/** How deep the market is for one outcome of a game, and what has been traded. */
export function SportsMarketDepthSheet({ onClose, scrollRef }: SheetControls) {
  const { t } = useTranslation();
  const payload = useSheetPayload(SHEET_IDS.SPORTS_MARKET_DEPTH);
  const paddingBottom = useBottomSafeArea() + useUnistyles().theme.spacing.xxl;
  const [tab, setTab] = useState<'orderbook' | 'trades'>('orderbook');
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  return (
    <View style={styles.filling} testID="sports.depth">
      <SheetHeader
        title={t('sports.depth.title', 'Market depth')}
        subtitle={payload?.marketLabel}
        onClose={onClose}
        testID="sports.depth.header"
      />
      <SegmentedControl
        size="small"
        options={[
          {
            value: 'orderbook',
            label: t('sports.depth.orderBook', 'Order book'),
            testID: 'sports.depth.tab.orderbook',
          },
          { value: 'trades', label: t('sports.depth.trades', 'Trades'), testID: 'sports.depth.tab.trades' },
        ]}
        value={tab}
        onValueChange={(next) => {
          setTab(next);
          // The tabs share one scroll area, because the native sheet holds on to it.
          scroll.current?.scrollTo({ y: 0, animated: false });
        }}
        accessibilityLabel={t('sports.depth.title', 'Market depth')}
        style={styles.tabs}
      />
      <ScrollView
        ref={(view) => {
          scroll.current = view;
          scrollRef?.(view);
        }}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        style={styles.filling}
        contentContainerStyle={{ paddingBottom }}
      >
        <View style={styles.content}>
          {tab === 'orderbook' ? (
            <OrderBookTab tokenId={payload?.tokenId} onPriceSelect={payload?.onPriceSelect} />
          ) : (
            <TradesPanel conditionId={payload?.conditionId} />
          )}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  filling: { flex: 1 },
  tabs: { marginTop: theme.spacing.lg, marginHorizontal: theme.layout.pageGutter },
  content: { paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
