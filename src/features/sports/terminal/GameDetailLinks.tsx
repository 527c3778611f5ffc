import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { DetailDock } from '@/features/market/page/DetailDock';
import { InlineSheet } from '@/frame/sheets/InlineSheet';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import type { SportsMarket } from '../hubGame';
import { MarketRules } from './page/MarketRules';

export type GameLinksMode = 'rules' | 'talk';

export interface GameLinksController {
  /** Shows this in the sheet, also when the sheet is up with something else. */
  open(mode: GameLinksMode): void;
}

export interface GameDetailLinksProps {
  /** The market whose rules are shown. */
  market?: SportsMarket;
  /** What "talk" shows. */
  traderTalk?: ReactNode;
  /** Stands at the left of the dock. */
  comboPill?: ReactNode;
  controllerRef?: Ref<GameLinksController>;
  minimumBottomInset?: number;
}

const DETENTS: [number, number] = [0.65, 0.9];

/** The foot of a game's page, and the sheet that it opens. */
export function GameDetailLinks({
  market,
  traderTalk,
  comboPill,
  controllerRef,
  minimumBottomInset,
}: GameDetailLinksProps) {
  const { t } = useTranslation();
  const { spacing } = useUnistyles().theme;
  const paddingBottom = useBottomSafeArea() + spacing.xxl;
  const scrollable = useRef<ScrollViewInstance>(null);
  const [isOpen, setOpen] = useState(false);
  /** Stays until the sheet is gone. */
  const [mode, setMode] = useState<GameLinksMode>();
  const open = (next: GameLinksMode) => {
    setMode(next);
    setOpen(true);
  };
  useImperativeHandle(controllerRef, () => ({ open }));
  const close = () => {
    setOpen(false);
    setMode(undefined);
  };
  const title =
    mode === 'talk' ? t('sports.gameDay.traderTalk', 'Trader talk') : t('sports.gameDay.rules', 'Rules');
  return (
    <>
      <DetailDock
        comboPill={comboPill}
        onActionPress={() => open('rules')}
        actionTestID="sports.game.rules"
        minimumBottomInset={minimumBottomInset}
        testID="sports.game.detailLinks"
      />
      <InlineSheet
        name="sports-game-links-sheet"
        title={title}
        detents={DETENTS}
        open={isOpen}
        onClose={close}
        scrollRef={scrollable}
      >
        <SheetHeader title={title} onClose={() => setOpen(false)} testID="sports.game.links.header" />
        <ScrollView
          ref={scrollable}
          nestedScrollEnabled
          keyboardShouldPersistTaps="handled"
          style={styles.scroll}
          contentContainerStyle={[styles.content, { paddingBottom }]}
        >
          {mode === 'rules' && <MarketRules market={market} />}
          {mode === 'talk' && traderTalk}
        </ScrollView>
      </InlineSheet>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flex: 1 },
  content: { paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
