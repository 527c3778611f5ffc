import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SportsMarket } from '@/core/sports/hubGame';
import type { TraderTalkContext } from '@/features/chat/chatRecords';
import type { TraderTalkHost } from '@/features/chat/talk/useTraderTalk';
import { DetailDock } from '@/features/dock/DetailDock';
import { InlineSheet } from '@/frame/sheets/InlineSheet';
import { useTranslation } from '@/ui/language';
import { late, useLate } from '@/ui/late';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { MarketRules } from './page/MarketRules';

type GameLinksMode = 'rules' | 'talk';

export interface GameLinksController {
  /** Shows this in the sheet, also when the sheet is up with something else. */
  open(mode: GameLinksMode): void;
}

interface GameDetailLinksProps {
  /** The market whose rules are shown. */
  market?: SportsMarket;
  /** Whose trader talk "talk" shows. */
  candidate?: TraderTalkContext;
  /** Stands at the left of the dock. */
  comboPill?: ReactNode;
  controllerRef?: Ref<GameLinksController>;
  minimumBottomInset?: number;
}

const DETENTS: [number, number] = [0.65, 0.9];

/** The foot of a game's page, and the sheet that it opens. */
export function GameDetailLinks({
  market,
  candidate,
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
  /** Wait until the sheet is gone. */
  const leaving = useRef<(() => void)[]>([]);
  const open = (next: GameLinksMode) => {
    setMode(next);
    setOpen(true);
  };
  useImperativeHandle(controllerRef, () => ({ open }));
  const close = () => {
    setOpen(false);
    setMode(undefined);
    for (const goOn of leaving.current.splice(0)) goOn();
  };
  const leave = () =>
    new Promise<void>((goOn) => {
      leaving.current.push(goOn);
      setOpen(false);
    });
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
          {mode === 'talk' && (
            <Talk
              candidate={candidate}
              onNavigate={leave}
              onFieldLayout={() => scrollable.current?.scrollToEnd()}
            />
          )}
        </ScrollView>
      </InlineSheet>
    </>
  );
}

const traderTalk = late(() => import('@/features/chat/talk/TraderTalkSection'), 'TraderTalkSection');

function Talk(host: TraderTalkHost) {
  const TraderTalkSection = useLate(traderTalk);
  return TraderTalkSection && <TraderTalkSection {...host} presentation="market-detail" showHeader={false} />;
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flex: 1 },
  content: { paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
