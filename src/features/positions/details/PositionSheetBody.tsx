import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Surface } from '@/ui/display/Surface';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import type { PositionActions } from '../actions/positionActions';
import { hasPositionButtons, PositionButtons } from '../rows/PositionButtons';
import { PredictionPositionSummary } from '../rows/PredictionPositionSummary';
import { AskAboutPosition, useCanAskAbout } from './AskAboutPosition';
import { DetailRow } from './DetailRow';
import { LeftAccountNotice } from './LeftAccountNotice';
import { PositionOdds } from './PositionOdds';
import { PositionOrders } from './PositionOrders';
import { leavePositionSheet, type PositionDetailsSheetPayload } from './positionSheet';
import type { usePositionOrders } from './usePositionOrders';

interface PositionSheetBodyProps extends Pick<SheetControls, 'scrollRef'> {
  position: PredictionPosition;
  /** The account no longer holds it. */
  removed: boolean;
  actions: PositionActions;
  orders: ReturnType<typeof usePositionOrders>;
  payload: PositionDetailsSheetPayload;
}

/** How somebody stands with one position: the call, its open orders, its odds, and a bar with what can be done. */
export function PositionSheetBody({
  position,
  removed,
  actions,
  orders,
  payload,
  scrollRef,
}: PositionSheetBodyProps) {
  const { theme } = useUnistyles();
  const safeArea = useBottomSafeArea();
  const { platform, tokenId, outcomeLabel } = position;
  // It is shared from the head of the sheet.
  const barActions = { ...actions, canSharePosition: false };
  const hasBar = !removed && hasPositionButtons(barActions);
  const paddingBottom = theme.spacing.xxl + (hasBar ? 0 : safeArea);
  return (
    <>
      <ScrollView
        ref={scrollRef}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
      >
        <View style={[styles.content, { paddingBottom }]}>
          {removed ? (
            <LeftAccountNotice position={position} />
          ) : (
            <PredictionPositionSummary position={position} livePrice={actions.livePrice} />
          )}
          {!removed && <PositionOrders {...orders} />}
          {platform === 'polymarket' && tokenId && (
            <PositionOdds
              position={position}
              tokenId={tokenId}
              price={removed ? undefined : actions.effectivePrice}
            />
          )}
          <Places position={position} removed={removed} payload={payload} />
        </View>
      </ScrollView>
      {hasBar && (
        <View
          style={[styles.bar, { paddingBottom: safeArea + theme.spacing.md }]}
          testID="position-sheet.bar"
        >
          <PositionButtons actions={barActions} outcomeLabel={outcomeLabel} />
        </View>
      )}
    </>
  );
}

/** Where the position is held, and what else there is to see of it. */
function Places({
  position,
  removed,
  payload,
}: Pick<PositionSheetBodyProps, 'position' | 'removed' | 'payload'>) {
  const { t } = useTranslation();
  const { onViewMarket, accountId } = payload;
  const onViewActivity = removed ? payload.onViewActivity : undefined;
  const { predictionAccount: account } = position;
  const canAsk = useCanAskAbout(position, accountId) && !removed;
  const go = (goOn: () => unknown) => () => {
    haptics.select();
    leavePositionSheet(goOn);
  };
  if (account?.kind !== 'linked' && !onViewMarket && !onViewActivity && !canAsk) return null;
  return (
    <Surface style={styles.places}>
      {account?.kind === 'linked' && (
        <DetailRow
          icon="wallet-outline"
          label={t('positions.sheet.heldIn', 'Held in {{account}}', { account: account.label })}
          testID="position-sheet.account"
        />
      )}
      {onViewMarket && (
        <DetailRow
          icon="stats-chart-outline"
          label={t('positions.sheet.viewMarket', 'View market')}
          onPress={go(() => onViewMarket(position))}
          chevron
          testID="position-sheet.market"
        />
      )}
      {onViewActivity && (
        <DetailRow
          icon="receipt-outline"
          label={t('positions.sheet.viewActivity', 'View activity')}
          onPress={go(onViewActivity)}
          chevron
          testID="position-sheet.activity"
        />
      )}
      {canAsk && <AskAboutPosition position={position} accountId={accountId} />}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flex: 1 },
  content: {
    gap: theme.spacing.xl,
    paddingTop: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
  },
  places: { paddingVertical: theme.spacing.xs, paddingHorizontal: theme.layout.cardPadding },
  bar: {
    paddingTop: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.semanticColors.separator.strong,
    backgroundColor: theme.semanticColors.surface.canvas,
  },
}));
