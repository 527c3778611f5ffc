import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedMarket } from '@/core/predictions/unifiedRecords';
import type { TradingReadiness } from '@/core/trading/setup/setupState';
import type { Translate } from '@/core/translate';

/** Which outcome the market page looks at, whose book it shows, and what a press on a price buys. */

export type TradeSide = 'YES' | 'NO';

interface OrderBookToken {
  id: string;
  label: string;
  marketId: string;
  /** None for the only token of a market. */
  side?: TradeSide;
}

/** The tradeable tokens of an event's markets, each once. */
export function buildOrderBookTokens(
  markets: readonly UnifiedMarket[] | undefined,
  t: Translate,
): OrderBookToken[] {
  const tokens = new Map<string, OrderBookToken>();
  for (const token of (markets ?? []).flatMap((market) => tokensOf(market, t))) {
    if (!tokens.has(token.id)) tokens.set(token.id, token);
  }
  return [...tokens.values()];
}

function tokensOf(market: UnifiedMarket, t: Translate): OrderBookToken[] {
  const { id: marketId, groupItemTitle, question, slug, outcomes } = market;
  const [first, second] = outcomes;
  if (!first?.tokenId) return [];
  if (!second) {
    const label =
      groupItemTitle ||
      question ||
      slug ||
      t('prediction.create.outcomeTitle', 'Outcome {{index}}', { index: '1' });
    return [{ id: first.tokenId, label, marketId }];
  }
  if (!second.tokenId) return [];
  const title = groupItemTitle || question || slug || t('prediction.common.outcome', 'Outcome');
  const yes = first.name || t('prediction.common.yes', 'Yes');
  const no = second.name || t('prediction.common.no', 'No');
  return [
    { id: first.tokenId, label: `${title} · ${yes}`, marketId, side: 'YES' },
    { id: second.tokenId, label: `${title} · ${no}`, marketId, side: 'NO' },
  ];
}

/** A choice that has left the event falls back to the default, and counts again if it returns. */
export function resolvePredictionDetailTokenSelection({
  userSelectedTokenId,
  defaultSelectedTokenId,
  availableTokenIds,
}: {
  userSelectedTokenId?: string | null;
  defaultSelectedTokenId?: string;
  availableTokenIds: ReadonlySet<string>;
}) {
  return userSelectedTokenId && availableTokenIds.has(userSelectedTokenId)
    ? { selectedTokenId: userSelectedTokenId, hasExplicitOutcomeSelection: true }
    : { selectedTokenId: defaultSelectedTokenId, hasExplicitOutcomeSelection: false };
}

/** Of equally likely outcomes, the earlier. */
export function findLeadingOutcome(outcomes: readonly ParsedOutcome[]): ParsedOutcome | undefined {
  let leader = outcomes[0];
  for (const outcome of outcomes) if (leader && outcome.probability > leader.probability) leader = outcome;
  return leader;
}

/** The first outcome that the person holds, else the likeliest. */
export function resolvePredictionDetailDefaultOutcome({
  outcomes,
  ownedTokenIds,
}: {
  outcomes: readonly ParsedOutcome[];
  ownedTokenIds: ReadonlySet<string>;
}): ParsedOutcome | undefined {
  return (
    outcomes.find(({ tokenId }) => tokenId && ownedTokenIds.has(tokenId)) ?? findLeadingOutcome(outcomes)
  );
}

/** Takes the first Yes and No that it finds: give it the tokens of one market only. */
export function resolvePredictionDetailOrderBookTokens({
  selectedTokenId,
  marketTokens,
}: {
  selectedTokenId?: string;
  marketTokens: readonly OrderBookToken[];
}) {
  return {
    tokenId: marketTokens.find(({ side }) => side === 'YES')?.id ?? selectedTokenId,
    noTokenId: marketTokens.find(({ side }) => side === 'NO')?.id,
    activeSide: marketTokens.find(({ id }) => id === selectedTokenId)?.side,
  };
}

/** A book is always asked for by market, never by event. */
export function resolvePredictionDetailOrderBookIdentity({
  focusedOutcome,
  fallbackConditionId,
}: {
  focusedOutcome?: ParsedOutcome;
  fallbackConditionId?: string;
}) {
  const conditionId = focusedOutcome?.conditionId ?? fallbackConditionId;
  return { conditionId, unifiedMarketId: conditionId, eventId: undefined };
}

/** Among several outcomes, nothing is traded before the person has picked one. */
export function resolvePredictionDetailTradeOutcome({
  focusedOutcome,
  hasBinaryYesNo,
  hasExplicitSelection,
}: {
  focusedOutcome?: ParsedOutcome;
  hasBinaryYesNo: boolean;
  hasExplicitSelection: boolean;
}): ParsedOutcome | undefined {
  return hasBinaryYesNo || hasExplicitSelection ? focusedOutcome : undefined;
}

export function resolvePredictionDetailAutoTradeSide({
  targetOutcome,
  hasBinaryYesNo,
  noOutcome,
}: {
  targetOutcome: ParsedOutcome;
  hasBinaryYesNo: boolean;
  noOutcome?: ParsedOutcome;
}): TradeSide {
  return hasBinaryYesNo && noOutcome && targetOutcome.id === noOutcome.id ? 'NO' : 'YES';
}

/** A Yes/No market is always traded through its Yes record, which carries both tokens. */
export function resolvePredictionDetailBuySelection({
  outcome: tapped,
  side,
  hasBinaryYesNo,
  yesOutcome,
  noOutcome,
}: {
  outcome: ParsedOutcome;
  side: TradeSide;
  hasBinaryYesNo: boolean;
  yesOutcome?: ParsedOutcome;
  noOutcome?: ParsedOutcome;
}): { outcome: ParsedOutcome; side: TradeSide; tokenId: string } | undefined {
  const outcome =
    hasBinaryYesNo && yesOutcome
      ? { ...yesOutcome, label: side === 'NO' ? (noOutcome ?? tapped).label : yesOutcome.label }
      : tapped;
  const tokenId = side === 'YES' ? outcome.tokenId : outcome.noTokenId;
  return tokenId ? { outcome, side, tokenId } : undefined;
}

/** A guest has nothing to set up: a press on a price asks them to sign in. */
export function resolvePredictionDetailDockTradingState({
  isGuest,
  tradingState,
}: {
  isGuest: boolean;
  tradingState: TradingReadiness;
}): TradingReadiness {
  return isGuest ? 'ready' : tradingState;
}
