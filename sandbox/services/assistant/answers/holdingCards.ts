/*
 * Builds the cards that show positions, combos, orders and the whole portfolio. The first three
 * kinds each turn one record into one card, with prices and results read at that moment. Combo and
 * cash amounts arrive as bigint millionths and are converted here, while positions already use
 * plain numbers. The portfolio puts open positions and combos into one list and adds cash, and it
 * shares the combo calculation with the single combo card so that both show the same figures.
 */
import type {
  AssistantComboPositionArtifact,
  AssistantOrderArtifact,
  AssistantPortfolioArtifact,
  AssistantPositionArtifact,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import { eventImage } from '../../../world/markets/unified.ts';
import { findToken, resolutionOf } from '../../../world/markets/world.ts';
import { cashOf } from '../../../world/money/pockets.ts';
import {
  balanceOfCombo,
  chanceOf,
  type HeldCombo,
  jointChanceOf,
  legResultOf,
} from '../../../world/venue/heldCombos.ts';
import type { Order, Position } from '../../../world/venue/venueAccount.ts';
import { isClaimable, openCombos, openPositions, priceOf, worthOf } from './accounts.ts';
import { observed, type Place } from './marketCards.ts';
import type { Question } from './reply.ts';
import { positionId } from './subjects.ts';

/**
 * Six decimals match the millionths of the money amounts and remove floating-point residue: 0.1 +
 * 0.2 becomes 0.3.
 */
const exact = (amount: number) => Number(amount.toFixed(6));
/**
 * Turns millionths into whole units: 2500000n becomes 2.5.
 */
const fromMicro = (amount: bigint) => Number(amount) / 1e6;

export function positionCard(place: Place, position: Position): AssistantPositionArtifact {
  const { sandbox, origin } = place;
  const { market, outcome } = position.place;
  const { tokenId, shares, cost } = position;
  // Claimable means decided and worth something. A decided position that is worth nothing gets the
  // state RESOLVED further down, and an undecided one OPEN.
  const redeemable = isClaimable(sandbox, position);
  const currentValue = exact(worthOf(sandbox, position));
  // For 10 shares bought for $4 and now priced at 0.55, the value is 5.5, the profit 1.5 and the
  // average price 0.4. With no shares left the average is null, which avoids a division by zero.
  return {
    ...observed(place),
    id: `position:${tokenId}`,
    kind: 'position',
    platform: 'polymarket',
    positionId: positionId(position.place),
    conditionId: market.conditionId,
    outcomeTokenId: tokenId,
    title: market.question,
    outcome: market.outcomes[outcome],
    shares,
    averagePrice: shares > 0 ? exact(cost / shares) : null,
    currentPrice: priceOf(sandbox, position.place),
    currentValue,
    cashPnl: exact(currentValue - cost),
    redeemable,
    state: redeemable ? 'CLAIMABLE' : resolutionOf(sandbox, market) ? 'RESOLVED' : 'OPEN',
    imageUrl: `${origin}${eventImage(market.event)}`,
  };
}

/** What a held combo is worth by the odds of its picks, and what it cost. */
export function comboFigures({ sandbox }: Pick<Question, 'sandbox'>, combo: HeldCombo) {
  const { shares, cost } = balanceOfCombo(combo);
  // A share pays 1 if all legs win, so its value is the joint chance: 20 shares at 0.25 are worth
  // 5, and with a cost of 4 the profit is 1.
  const value = fromMicro(shares) * jointChanceOf(sandbox, combo.legs);
  return { shares: fromMicro(shares), value: exact(value), pnl: exact(value - fromMicro(cost)) };
}

const comboTitle = ({ legs }: HeldCombo) => `Combo of ${legs.length} picks`;

/**
 * A PARTIAL leg has no wording of its own and is shown as open.
 */
const LEG_STATES = { OPEN: 'Open', PARTIAL: 'Open', RESOLVED_WIN: 'Won', RESOLVED_LOSS: 'Lost' } as const;

export function comboCard(place: Place, combo: HeldCombo): AssistantComboPositionArtifact {
  // The figures come from the combo's balance, while each leg below gets its own status and
  // chance, so a lost leg can be seen beside open ones.
  const { shares, value, pnl } = comboFigures(place, combo);
  return {
    ...observed(place),
    id: `combo:${combo.positionId}`,
    kind: 'combo_position',
    comboPositionId: combo.positionId,
    comboConditionId: combo.conditionId,
    title: comboTitle(combo),
    shares,
    currentValue: value,
    cashPnl: pnl,
    legs: combo.legs.map((leg) => ({
      legPositionId: leg.positionId,
      conditionId: leg.market.conditionId,
      outcomeIndex: leg.outcome,
      outcome: leg.market.outcomes[leg.outcome],
      status: LEG_STATES[legResultOf(place.sandbox, leg)],
      currentPrice: exact(chanceOf(place.sandbox, leg)),
      marketTitle: leg.market.question,
      eventTitle: leg.market.event.title,
      imageUrl: `${place.origin}${eventImage(leg.market.event)}`,
    })),
  };
}

const ORDER_STATES = { LIVE: 'Open', MATCHED: 'Filled', CANCELLED: 'Cancelled' } as const;

export function orderCard(place: Place, order: Order): AssistantOrderArtifact {
  // The token may not be found. The card is still made then, titled "Order", without market
  // details or picture.
  const found = findToken(place.sandbox, order.tokenId);
  // For a while the venue may not tell how much was filled.
  const isTold = place.sandbox.now() >= (order.receiptAt ?? 0);
  // Until receiptAt has passed, matchedShares is null, which says "not known yet" where 0 would
  // claim that nothing was filled. An order without receiptAt is told at once.
  return {
    ...observed(place),
    id: `order:${order.id}`,
    kind: 'order',
    platform: 'polymarket',
    orderId: order.id,
    conditionId: found?.market.conditionId,
    outcomeTokenId: order.tokenId,
    title: found?.market.question ?? 'Order',
    outcome: found?.market.outcomes[found.outcome],
    side: order.side === 'BUY' ? 'Buy' : 'Sell',
    status: ORDER_STATES[order.status],
    price: order.price,
    matchedShares: isTold ? order.filled : null,
    originalShares: order.shares,
    ...(found && { imageUrl: `${place.origin}${eventImage(found.market.event)}` }),
  };
}

/** Everything together. What is free to trade with is what the app shows as cash. */
export function portfolioCard(question: Question) {
  const { sandbox, person } = question;
  const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
  const positions = openPositions(sandbox, person);
  // Combos are not merged over accounts as positions are, so the same combo can appear twice. That
  // is why the ids below include the holder.
  const combos = openCombos(sandbox, person).map((combo) => ({ combo, ...comboFigures(question, combo) }));
  // Both kinds are brought to one shape so that they can be sorted together by value. The pnl
  // stays on each row for the sum and is stripped before the rows are returned.
  const held = [
    ...positions.map((position) => ({
      id: position.tokenId,
      kind: 'position',
      title: position.place.market.question,
      outcome: position.place.market.outcomes[position.place.outcome],
      shares: position.shares,
      currentValue: exact(worthOf(sandbox, position)),
      pnl: worthOf(sandbox, position) - position.cost,
    })),
    ...combos.map(({ combo, shares, value, pnl }) => ({
      id: `${combo.positionId}:${combo.holder}`,
      kind: 'combo_position',
      title: comboTitle(combo),
      shares,
      currentValue: value,
      legsTotal: combo.legs.length,
      pnl,
    })),
  ].sort((one, other) => other.currentValue - one.currentValue);
  // Adds up the rounded values that the rows show, so the total agrees with the list.
  const invested = exact(held.reduce((sum, { currentValue }) => sum + currentValue, 0));
  // The total counts all cash, but availableCash just the free part. With 5.5 invested, 20 in cash
  // and 15 of it free, the card shows 25.5 and 15.
  return {
    ...observed(question),
    id: 'portfolio',
    kind: 'portfolio',
    totalValue: exact(invested + fromMicro(polymarket.total + hyperliquid.total)),
    openPnl: exact(held.reduce((sum, { pnl }) => sum + pnl, 0)),
    availableCash: fromMicro(polymarket.free + hyperliquid.free),
    partial: false,
    positions: held.map(({ pnl: _, ...position }) => position),
  } satisfies AssistantPortfolioArtifact;
}
