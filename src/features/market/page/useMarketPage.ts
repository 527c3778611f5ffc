import { useLayoutEffect, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { selectedPredictionTradingAccount } from '@/core/trading/linked/linkedAccountStore';
import { buildEventAskParams } from '@/features/assistant/entry/eventAsk';
import { openAsk } from '@/features/assistant/entry/openAsk';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { openMarketActivity } from '../activity/activitySheet';
import type { TradeSide } from '../model/selection';
import type { PredictionDetail } from '../model/usePredictionDetail';
import { openMarketRules } from '../rules/rulesSheet';
import type { MarketResult } from './chances/marketResult';
import { useMarketResult } from './chances/useMarketResult';
import type { ProofTab } from './proof/MarketProofSection';
import { shareMarket } from './shareMarket';
import { buildActivityPayload, buildRulesPayload } from './sheetPayloads';
import { routePriceTap } from './trading/priceTaps';
import {
  applyPayingCash,
  isTradingBlocked,
  type MarketTradingGate,
  resolveMarketTradingGate,
} from './trading/tradingGate';
import { usePayingCash } from './trading/usePayingCash';

interface PageState {
  detail: PredictionDetail;
  result: MarketResult;
  gate: MarketTradingGate;
  isTradingLoading: boolean;
  /** The linked account whose cash the page shows; null for the managed one. */
  payer: LinkedPredictionAccount | null;
  canAsk: boolean;
}

export type MarketPage = ReturnType<typeof useMarketPage>;

/** What the page knows besides its event: the result, the cash, whether prices can be bought; and its actions. */
export function useMarketPage(detail: PredictionDetail, isActive: boolean) {
  const isGuest = !useAuth().isAuthenticated;
  const result = useMarketResult(detail, isActive);
  const cash = usePayingCash(detail.platform, isActive);
  const isResolved = result.phase === 'resolved';
  const gate = resolveMarketTradingGate({
    isGuest,
    tradingState: applyPayingCash(detail.tradingState, cash),
    setupReason: detail.tradingSetupReason,
    noTrading: detail.noTrading || isResolved,
    isPaused: detail.isPaused,
    status: isResolved ? 'resolved' : detail.status,
  });
  const state = {
    detail,
    result,
    gate,
    isTradingLoading: !isGuest && detail.tradingState === 'loading',
    payer: cash.payer,
    canAsk: useFeatureFlag('askNuvra'),
  };
  const [actions] = useState(() => createPageActions(state));
  useLayoutEffect(() => actions.follow(state));
  return { ...state, isGuest, isActive, cash: cash.spendable, actions };
}

/** The actions read the page when they are called, so they stay the same while prices move and redraw nothing. */
function createPageActions(initial: PageState) {
  let current = initial;
  const deposit = () => runGuarded(DOUBLE_TAP_MS, () => openPredictionDeposit({ account: current.payer }));
  const enableTrading = () => {
    const { detail } = current;
    if (!detail.isEnabling) void detail.enableTrading();
  };

  function tapPrice(outcome: ParsedOutcome | undefined, side: TradeSide, limitPrice?: number): void {
    const { detail, gate, isTradingLoading } = current;
    if (outcome?.tokenId) detail.setSelectedTokenId(outcome.tokenId);
    const context = {
      gate,
      isTradingLoading,
      openTradeSheet: detail.openTradeSheet,
      onEnableTrading: enableTrading,
      onDeposit: deposit,
    };
    routePriceTap(context, outcome, side, limitPrice);
  }

  function ask(): void {
    const { event, slug, platform } = current.detail;
    if (event) openAsk(buildEventAskParams({ ...event, platform, slug: event.slug || slug }));
  }
  /** The sheet would cover the assistant. */
  const askFromRules = () => void dismissSheet(SHEET_IDS.PREDICTION_MARKET_RULES).then(ask, () => undefined);

  function openActivity(initialTab: ProofTab): void {
    const { detail, gate } = current;
    const owner = noteOwner();
    const onSelectBookLevel = (side: TradeSide, price: number) =>
      void dismissSheet(SHEET_IDS.PREDICTION_MARKET_ACTIVITY).then(
        () => owner.isCurrent() && tapPrice(detail.focusedOutcome, side, price),
        // The sheet still stands, and would cover trade entry.
        () => undefined,
      );
    void openMarketActivity({
      ...buildActivityPayload(detail, selectedPredictionTradingAccount()?.accountId),
      initialTab,
      ...(!isTradingBlocked(gate) && { onSelectBookLevel }),
    });
  }

  return {
    follow(state: PageState) {
      current = state;
    },
    enableTrading,
    deposit,
    openActivity,
    openRules() {
      const { detail, result, canAsk } = current;
      void openMarketRules({
        ...buildRulesPayload(detail, result),
        ...(canAsk && { onAskNuvra: askFromRules }),
      });
    },
    ask,
    share: () => shareMarket(current.detail),
    buySide(side: TradeSide) {
      const { yesOutcome, noOutcome } = current.detail;
      tapPrice(side === 'NO' ? (noOutcome ?? yesOutcome) : yesOutcome, side);
    },
    buyOutcome: (id: string | undefined) => tapPrice(current.detail.outcomeMap.get(id), 'YES'),
    toggleBookmark: () => void current.detail.handleToggleBookmark(),
    refresh: () => void current.detail.eventQuery.refetch(),
  };
}
