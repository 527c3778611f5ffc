import { useQuery } from '@tanstack/react-query';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import { useBuyFunding } from '@/features/trade/buy/useBuyFunding';
import { useTradeBook } from '@/features/trade/order/useTradeBook';
import { useTranslation } from '@/ui/language';
import type { AssistantTradeSelection } from './tradeComposer';
import type { TradedOutcome } from './tradeOrder';

export interface LiveOutcome extends TradedOutcome {
  /** The venue's name for what is bought: "No", "Lakers". */
  label: string;
  isLoading: boolean;
  /** The smallest limit order, and what it costs at the best offer. */
  minimumShares?: number;
  minimumCost?: number;
  accountId: string;
}

/** The outcome that the selection buys: its live book, and the cash of the account that pays. */
export function useTradedOutcome(selection: AssistantTradeSelection): LiveOutcome {
  const { platform, conditionId, initialSide: side, yesTokenId, noTokenId, yesPrice } = selection;
  const { t } = useTranslation();
  const isYes = side === 'YES';
  const tokenId = isYes ? yesTokenId : noTokenId;
  const { asks, bestAsk, tickSize, minOrderSize, isLoading } = useTradeBook({
    platform,
    conditionId,
    tokenId,
  });
  // What an order can spend, which is less than what a one-click purchase can.
  const { userBalance, linkedAccount } = useBuyFunding(platform, conditionId, 'limit');
  const { data: event } = useQuery(unifiedEventQueryOptions(conditionId));
  const outcomes = event?.markets?.flatMap((market) => market.outcomes) ?? [];
  const sideLabel = isYes ? t('prediction.common.yes', 'Yes') : t('prediction.common.no', 'No');
  const indicative = yesPrice == null ? 0 : isYes ? yesPrice : 1 - yesPrice;
  return {
    conditionId,
    tokenId,
    side,
    label: outcomes.find((outcome) => outcome.tokenId === tokenId)?.name ?? sideLabel,
    asks,
    tickSize,
    price: bestAsk ?? indicative,
    isLoading,
    minimumShares: minOrderSize || undefined,
    minimumCost: bestAsk && minOrderSize * bestAsk,
    balance: userBalance,
    accountId: linkedAccount?.accountId ?? MANAGED_ACCOUNT_ID,
  };
}
