import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { track, trackFlowStep } from '@/core/analytics';
import { trackReviewExit } from '../../order/reviewExit';
import type { PredictionBuyInputActionPayload } from '../../predictionBuy';
import { BUY_FLOW } from '../submitBuy';
import type { PredictionBuy } from '../usePredictionBuySheet';

const bucketOf = (dollars: number) =>
  dollars < 10 ? 'lt_10' : dollars < 50 ? '10_49' : dollars < 100 ? '50_99' : 'gte_100';

/** Tells analytics how far a visit to the buy modal came. */
export function useBuyVisit(payload: PredictionBuyInputActionPayload, buy: PredictionBuy, isSilent: boolean) {
  const [properties] = useState({
    flow: BUY_FLOW,
    platform: buy.platform,
    market_id: buy.conditionId ?? buy.currentTokenId,
    initial_side: payload.side,
    source_surface: payload.comboSourceSurface,
    is_social: payload.socialAttribution !== undefined,
  });
  const visit = useRef({ hasAmount: false, hasConfirmed: false, hasClosed: false });
  const entry = { ...properties, selected_side: buy.currentSide, buy_mode: buy.buyMode };
  const hasAmount = buy.totalCost > 0;

  function step(name: string, details: object): void {
    if (!isSilent) void trackFlowStep(BUY_FLOW, name, { ...entry, ...details });
  }
  function exit(explicitClose: boolean): void {
    if (isSilent) return;
    trackReviewExit(
      { ...entry, step: 'buy_sheet_closed', amount_entered: hasAmount },
      { explicitClose, confirmationRequested: visit.current.hasConfirmed },
    );
  }

  const onGone = useEffectEvent(() => exit(false));
  useEffect(() => {
    if (!isSilent) void track('flow_started', properties);
    return () => onGone();
  }, [isSilent, properties]);

  useEffect(() => {
    if (!hasAmount || visit.current.hasAmount) return;
    visit.current.hasAmount = true;
    step('amount_entered', { amount_bucket: bucketOf(buy.totalCost) });
  });

  return {
    submitRequested(): void {
      visit.current.hasConfirmed = true;
      step('order_submit_requested', {
        purchase_id: buy.oneClickQuote?.purchaseId ?? null,
        has_amount: hasAmount,
        ...(!payload.socialAttribution && { effective_price: buy.effectiveBuyPrice }),
      });
    },
    topUpClicked: () => step('top_up_clicked', { reason: 'insufficient_balance' }),
    closed(): void {
      if (!visit.current.hasClosed) exit(true);
      visit.current.hasClosed = true;
    },
  };
}
