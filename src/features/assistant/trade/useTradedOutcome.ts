import { useQuery } from '@tanstack/react-query';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import { useBuyFunding } from '@/features/trade/buy/useBuyFunding';
import { useTradeBook } from '@/features/trade/order/useTradeBook';
import { t, useTranslation } from '@/ui/language';
import type { AssistantTradeSelection } from './tradeComposer';
import type { TradedOutcome } from './tradeOrder';

export interface LiveOutcome extends TradedOutcome {
  /** What is asked of this very market: its event may hold many. Missing until the event's record is here. */
  question?: string;
  /** What is bought, in the person's language: "No", "Lakers". */
  label: string;
  isLoading: boolean;
  /** The smallest limit order, and what it costs at the best offer. */
  minimumShares?: number;
  minimumCost?: number;
  accountId: string;
  /** Names the cash that no order can spend. */
  cashElsewhere?: string;
}

const marketOf = (event: UnifiedEvent | null | undefined, tokenId: string): UnifiedMarket | undefined =>
  event?.markets.find(
    ({ question, outcomes }) => question && outcomes.some((outcome) => outcome.tokenId === tokenId),
  );

/** Fails when nobody can say what is bought. Drafts name only the event, and any market has a Yes. */
export async function needNamedMarket(conditionId: string, tokenId: string): Promise<void> {
  const event = await queryClient
    .ensureQueryData(unifiedEventQueryOptions(conditionId))
    .catch(() => undefined);
  if (!marketOf(event, tokenId)) {
    throw new Error(t('prediction.detail.loadErrorTitle', 'This market didn’t load'));
  }
}

/** The outcome that the selection buys: its live book, and the cash of the account that pays. */
export function useTradedOutcome(selection: AssistantTradeSelection): LiveOutcome {
  const { platform, conditionId, initialSide: side, yesTokenId, noTokenId, yesPrice } = selection;
  const { t } = useTranslation();
  const isYes = side === 'YES';
  const tokenId = isYes ? yesTokenId : noTokenId;
  const book = useTradeBook({ platform, conditionId, tokenId });
  const { asks, bestAsk, tickSize, minOrderSize } = book;
  // What an order can spend, which is less than what a one-click purchase can.
  const { userBalance, cashElsewhere, linkedAccount } = useBuyFunding(platform, conditionId, 'limit');
  const { data: event } = useQuery(unifiedEventQueryOptions(conditionId));
  const market = marketOf(event, tokenId);
  const name = market?.outcomes.find((outcome) => outcome.tokenId === tokenId)?.name;
  const indicative = yesPrice == null ? 0 : isYes ? yesPrice : 1 - yesPrice;
  return {
    conditionId,
    tokenId,
    side,
    question: market?.question,
    label: sayOutcome(name ?? side, t),
    asks,
    tickSize,
    price: bestAsk ?? indicative,
    isLoading: book.isLoading || book.isReadingRules === true,
    minimumShares: minOrderSize || undefined,
    minimumCost: bestAsk && minOrderSize * bestAsk,
    balance: userBalance,
    cashElsewhere,
    accountId: linkedAccount?.accountId ?? MANAGED_ACCOUNT_ID,
  };
}
