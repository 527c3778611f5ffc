import { useMemo, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { formatMarketPrice } from '@/core/figures';
import { useIsEventBookmarked, useToggleEventBookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { findMarketByConditionId } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { toUnifiedEventId } from '@/core/markets/priceHistory';
import { getBuyPrices } from '@/core/markets/texts/priceTexts';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { MOST_LIVE_TOKENS } from '@/core/realtime/liveOdds/liveOddsTokens';
import { useLiveParsedOutcomes } from '@/core/realtime/liveOdds/useLiveOdds';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import { useUnifiedOrderBook } from '@/core/realtime/orderBook/useUnifiedOrderBook';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { getOutcomePriceChanges, withLiveMoves } from '@/features/cards/outcomes/priceMoves';
import { openPredictionBuyInputAction } from '@/features/trade/predictionBuy';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import {
  describeEvent,
  findLinkedTokenId,
  findTradedOutcomes,
  findYesAndNo,
  getDetailOutcomes,
  isPredictionDetailOutcomeUnavailable,
} from './eventReading';
import {
  buildOrderBookTokens,
  findLeadingOutcome,
  resolvePredictionDetailAutoTradeSide,
  resolvePredictionDetailBuySelection,
  resolvePredictionDetailDefaultOutcome,
  resolvePredictionDetailOrderBookIdentity,
  resolvePredictionDetailOrderBookTokens,
  resolvePredictionDetailTokenSelection,
  resolvePredictionDetailTradeOutcome,
  type TradeSide,
} from './selection';
import { useDetailEvent } from './useDetailEvent';
import { useEventPositions } from './useEventPositions';

interface PredictionDetailParams {
  /** An event's slug, a condition id, or a unified event id. */
  slug: string | undefined;
  /** The market and the outcome that a link points at. They stand for the person's choice until they make one. */
  edgeConditionId?: string;
  edgeOutcomeLabel?: string;
  /** False while another screen covers the page: nothing is followed or polled then. */
  isActive?: boolean;
  /** False until the page stands: it asks for nothing before that. */
  isDrawn?: boolean;
}

export type PredictionDetail = ReturnType<typeof usePredictionDetail>;

/** The same list until the event changes, or every message of the book would rebuild the chart. */
function useListedOutcomes(event: UnifiedEvent | undefined, linkedId: string) {
  return useMemo(() => {
    const linkedMarket = event && findMarketByConditionId(event, linkedId.toLowerCase());
    return { linkedMarket, listed: event ? getDetailOutcomes(event, linkedMarket) : [] };
  }, [event, linkedId]);
}

/** Everything that the market page shows of one event, and what can be done there. */
export function usePredictionDetail({
  slug = '',
  edgeConditionId,
  edgeOutcomeLabel,
  isActive = true,
  isDrawn = true,
}: PredictionDetailParams) {
  const { t } = useTranslation();
  const { isAuthenticated } = useAuth();
  const isFollowing = isActive && isDrawn;
  const loaded = useDetailEvent(slug, isActive);
  const { event } = loaded;
  const now = usePredictionClock(isActive);
  const facts: Partial<ReturnType<typeof describeEvent>> = event ? describeEvent(event, now, t) : {};
  const platform = event?.platform || 'polymarket';
  const markets = event?.markets ?? [];

  const { linkedMarket, listed } = useListedOutcomes(event, edgeConditionId || slug);
  usePolymarketLiveOddsSubscription(
    listed.slice(0, MOST_LIVE_TOKENS).map(({ tokenId }) => tokenId),
    { enabled: isFollowing && platform === 'polymarket' && facts.status !== 'resolved' },
  );
  const outcomes = useLiveParsedOutcomes(listed, 'mid', isActive);
  const { yes: yesOutcome, no: noOutcome } = findYesAndNo(outcomes) ?? {};
  const hasBinaryYesNo = yesOutcome !== undefined;
  const isMultiOutcome = !hasBinaryYesNo && outcomes.length > 1;
  const noTrading = !facts.acceptingOrders;
  const { ownedTokenIds, ...holdings } = useEventPositions(event, hasBinaryYesNo, isActive);
  const { redeemablePositions } = holdings;

  const [chosenTokenId, setSelectedTokenId] = useState<string | null>();
  const marketTokens = buildOrderBookTokens(markets, t);
  // An answer that came true early is over, while the page is about what can still happen.
  const traded = event ? findTradedOutcomes(event, outcomes) : outcomes;
  const defaultOutcome = resolvePredictionDetailDefaultOutcome({ outcomes: traded, ownedTokenIds });
  // Where one answer rules the others out, it is the event's result.
  const contenders = facts.negRisk ? outcomes : traded;
  const { selectedTokenId, hasExplicitOutcomeSelection } = resolvePredictionDetailTokenSelection({
    userSelectedTokenId: chosenTokenId ?? findLinkedTokenId(listed, linkedMarket, edgeOutcomeLabel),
    defaultSelectedTokenId: defaultOutcome?.tokenId,
    availableTokenIds: new Set(listed.flatMap(({ tokenId, noTokenId }) => [tokenId ?? '', noTokenId ?? ''])),
  });
  const selectedOutcome =
    outcomes.find(({ tokenId }) => tokenId === selectedTokenId) ??
    outcomes.find(({ noTokenId }) => noTokenId === selectedTokenId);
  const focusedOutcome = yesOutcome ?? selectedOutcome;

  const orderBookTokenPair = resolvePredictionDetailOrderBookTokens({
    selectedTokenId,
    marketTokens: marketTokens.filter(({ marketId }) => marketId === focusedOutcome?.marketId),
  });
  const { unifiedMarketId } = resolvePredictionDetailOrderBookIdentity({
    focusedOutcome,
    fallbackConditionId: facts.conditionId,
  });
  const hasBook = event && focusedOutcome && !isPredictionDetailOutcomeUnavailable(event, focusedOutcome);
  // The book stays on the focused outcome's Yes, also when No is selected: No is its mirror.
  const book = useUnifiedOrderBook({
    platform,
    marketId: hasBook ? unifiedMarketId : undefined,
    tokenId: focusedOutcome?.tokenId,
    enabled: isFollowing,
  });

  const setup = useUnifiedTradingSetup(platform, { enabled: isAuthenticated && isDrawn });
  const isBookmarked = useIsEventBookmarked(event ?? '');
  const toggleBookmark = useToggleEventBookmark();
  const [pendingSide, setPendingSide] = useState<TradeSide | null>(null);
  const [activeTab, setActiveTab] = useState<string>();

  function openTradeSheet(outcome: ParsedOutcome, side: TradeSide, options?: { limitPrice?: number }): void {
    if (!event || noTrading || isPredictionDetailOutcomeUnavailable(event, outcome)) return;
    const selection = resolvePredictionDetailBuySelection({
      outcome,
      side,
      hasBinaryYesNo,
      yesOutcome,
      noOutcome,
    });
    if (!selection) return;
    const conditionId = selection.outcome.conditionId ?? facts.conditionId;
    runGuarded(DOUBLE_TAP_MS, () =>
      openPredictionBuyInputAction({
        ...selection,
        eventTitle:
          event.title ||
          facts.primaryMarket?.question ||
          t('prediction.detail.titleFallback', 'Prediction market'),
        negRisk: facts.negRisk,
        eventImageUrl: facts.heroImage,
        platform,
        conditionId,
        initialLimitPrice: options?.limitPrice,
        comboSourceSurface: 'detail',
        comboSourceId: event.slug || event.id || conditionId,
      }),
    );
  }

  /** Buys what is selected. */
  function handlePrimaryActionPress(): void {
    const targetOutcome = resolvePredictionDetailTradeOutcome({
      focusedOutcome: selectedOutcome,
      hasBinaryYesNo,
      hasExplicitSelection: hasExplicitOutcomeSelection,
    });
    if (!targetOutcome) return;
    openTradeSheet(
      targetOutcome,
      resolvePredictionDetailAutoTradeSide({ targetOutcome, hasBinaryYesNo, noOutcome }),
    );
  }

  return {
    ...loaded,
    ...facts,
    slug,
    unifiedEventId: toUnifiedEventId(slug),
    platform,
    now,
    noTrading,

    outcomes,
    outcomeMap: new Map(outcomes.map((outcome) => [outcome.id, outcome])),
    /** Each outcome's move within a day, by its id. */
    priceChanges: withLiveMoves(getOutcomePriceChanges(markets, listed), listed, outcomes),
    hasBinaryYesNo,
    isMultiOutcome,
    requiresOutcomeSelection: isMultiOutcome,
    yesOutcome,
    noOutcome,
    /** The outcomes that say how the event stands. */
    contenders,
    leadingOutcome: findLeadingOutcome(contenders),
    yesPriceLabel: formatMarketPrice(yesOutcome?.probability),
    noPriceLabel: formatMarketPrice(noOutcome?.probability),

    /** What the book and the sheets are about; Yes in a Yes/No event, whichever side is selected. */
    focusedOutcome,
    selectedTokenId,
    hasExplicitOutcomeSelection,
    setSelectedTokenId,
    selectedTokenLabel: marketTokens.find(({ id }) => id === selectedTokenId)?.label,
    marketTokens,
    orderBookTokenPair,
    orderBookQuery: book.query,
    orderBook: book.orderBook,
    marketConnectionState: book.connectionState,
    bestBid: book.bestBid,
    bestAsk: book.bestAsk,
    spread: book.spread,
    /** What Yes and No of the focused outcome cost now. */
    buyPrices: getBuyPrices(book, focusedOutcome?.probability),

    tradingState: setup.state,
    tradingSetupReason: setup.setupReason,
    isTradingEnabled: setup.isEnabled,
    tradingBalance: setup.balance,
    isBalanceLoaded: setup.isBalanceLoaded,
    enableTrading: setup.enableTrading,
    isEnabling: setup.isEnabling,
    hasApiCreds: setup.isEnabled,
    approveForTrading: setup.enableTrading,
    isApproving: setup.isEnabling,
    // Enabling opens the wallet's session itself where that is what is missing.
    handleUnlockWallet: () => setup.enableTrading(),
    needsPinUnlock: false,

    ...holdings,
    hasRedeemablePosition: redeemablePositions.length > 0,

    isBookmarked,
    handleToggleBookmark: () => event && toggleBookmark(event),
    pendingSide,
    setPendingSide,
    activeTab,
    setActiveTab,
    openTradeSheet,
    handlePrimaryActionPress,
    handleOutcomeCardPress: ({ tokenId }: ParsedOutcome) => tokenId && setSelectedTokenId(tokenId),
  };
}
