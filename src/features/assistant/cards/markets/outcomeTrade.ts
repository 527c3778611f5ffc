import type { AssistantMarketArtifact } from '@/core/predictions/assistant/assistantRecords';
import type { Translate } from '@/ui/language';
import { type AssistantTradeSelection, selectionFromMarket, type TradeSide } from '../../trade/tradeComposer';
import type { CardTrading } from '../cardCallbacks';
import { getAssistantArtifactFreshness } from '../pieces/freshness';

/** Whether a snapshot may start a purchase. */
export function isArtifactMarketTradable(
  { observedAt, status, platform, acceptingOrders, outcomes }: AssistantMarketArtifact,
  economicActionsEnabled: boolean,
  now: number,
): boolean {
  const isOpen = platform === 'polymarket' && status === 'open' && acceptingOrders === true;
  if (!economicActionsEnabled || !isOpen || outcomes.length !== 2) return false;
  return (
    getAssistantArtifactFreshness(observedAt, now).state !== 'refresh_required' &&
    [0, 1].every((index) => outcomes.some(({ outcomeIndex }) => outcomeIndex === index))
  );
}

/** What the button of one outcome does. */
interface OutcomeTrade {
  /** Names the button within its message, and any order that comes from it. */
  sourceId: string;
  /** An order has been sent from here: the button asks how it is doing, and buys nothing. */
  isPending: boolean;
  /** Null: it does nothing. */
  selection: AssistantTradeSelection | null;
}

/** `cardSourceId` names the market within the message. */
export function getOutcomeTrade(
  market: AssistantMarketArtifact,
  side: TradeSide,
  cardSourceId: string,
  { economicActionsEnabled, pendingOrderSourceIds = [] }: Omit<CardTrading, 'onStartTrade'>,
  now: number,
): OutcomeTrade {
  const sourceId = `${cardSourceId}:outcome:${side}`;
  const isPending = [sourceId, cardSourceId].some((id) => pendingOrderSourceIds.includes(id));
  const canStart = isPending || isArtifactMarketTradable(market, economicActionsEnabled, now);
  return { sourceId, isPending, selection: canStart ? selectionFromMarket(market, side) : null };
}

/** What screen readers say of the button. */
export function describeOutcomeTrade(
  { isPending, selection }: OutcomeTrade,
  names: { outcome: string; chance: string; market: string },
  t: Translate,
): { accessibilityLabel: string; accessibilityHint: string } {
  if (isPending) {
    return {
      accessibilityLabel: t(
        'assistant.outcome.check',
        'Check submitted order for {{outcome}} at {{chance}} on {{market}}',
        names,
      ),
      accessibilityHint: t(
        'assistant.outcome.checkHint',
        'Opens the pending order status without resubmitting',
      ),
    };
  }
  if (selection) {
    return {
      accessibilityLabel: t('assistant.outcome.buy', 'Buy {{outcome}} at {{chance}} on {{market}}', names),
      accessibilityHint: t(
        'assistant.outcome.buyHint',
        'Opens a refreshed transaction review inside Ask Nuvra',
      ),
    };
  }
  return {
    accessibilityLabel: t(
      'assistant.outcome.closed',
      'Transaction unavailable for {{outcome}} at {{chance}} on {{market}}',
      names,
    ),
    accessibilityHint: t('assistant.outcome.closedHint', 'This snapshot cannot start a transaction'),
  };
}
