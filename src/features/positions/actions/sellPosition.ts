import { HIP4_QUOTE_ASSET } from '@/core/hyperliquid/cash/cashState';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { finitePositionNumber } from '@/core/positions/presentation';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import { type ComboSale, nameHeldCombo, openComboSale } from '@/features/combos/sell/openComboSale';
import { type Hip4BuyInputActionPayload, openHip4BuyInputAction } from '@/features/trade/hip4Buy';
import {
  openPredictionSellInputAction,
  type PredictionSellInputActionPayload,
} from '@/features/trade/predictionSell';
import { canSellComboPosition } from './comboActions';

/** For a position that nobody has priced yet. */
const EVEN_PRICE = 0.5;

/** Without those that wait in open sell orders, to the last unit: 0.3 less 0.1 is 0.2. */
export const getAvailableShares = ({ size = 0, lockedShares = 0 }: PredictionPosition): number =>
  Number((size - lockedShares).toFixed(6));

/** Whether the shares of a single market can be offered from here. */
export function canSellPosition(position: PredictionPosition): boolean {
  const { isCombo, status, tokenId, predictionAccount } = position;
  if (isCombo || status !== 'open' || !tokenId || predictionAccount?.canSell === false) return false;
  return getAvailableShares(position) > 0;
}

/** Opens the sale that fits the position, and nothing for one that can't be named to the venue. */
export function openPositionSale(position: PredictionPosition, price: number | undefined): void {
  if (position.isCombo) {
    if (canSellComboPosition(position)) openComboSale(getComboSale(position));
  } else if (position.platform === 'hyperliquid') {
    const sale = getHip4Sale(position, price);
    if (sale) openHip4BuyInputAction(sale);
  } else {
    const sale = getPolymarketSale(position, price);
    if (sale) openPredictionSellInputAction(sale);
  }
}

function getComboSale(position: PredictionPosition): ComboSale {
  const { question, icon, size, stake, avgPrice, potentialPayout, comboSharesBalance } = position;
  return {
    question,
    icon,
    ...nameHeldCombo(position),
    legPositionIds: position.comboLegPositionIds ?? [],
    legs: position.comboLegs,
    sharesBalance: comboSharesBalance ?? String(size ?? 0),
    shares: size ?? 0,
    estimatedValue: position.valueUnavailable ? undefined : potentialPayout,
    entryCost: position.costUnavailable ? undefined : stake,
    potentialPayout: position.comboPotentialPayout,
    avgPrice,
    comboSide: position.comboSide ?? 'YES',
  };
}

export function getPolymarketSale(
  position: PredictionPosition,
  price = EVEN_PRICE,
): PredictionSellInputActionPayload | undefined {
  const { question, tokenId, outcomeLabel, outcomeIndex, size = 0, avgPrice, icon, conditionId } = position;
  if (!tokenId || size <= 0) return undefined;
  return {
    eventTitle: question,
    tokenId,
    outcomeLabel,
    outcomeIndex,
    curPrice: price,
    sharesOwned: getAvailableShares(position),
    avgPrice,
    icon,
    negRisk: position.negativeRisk ?? false,
    conditionId,
    platform: 'polymarket',
    predictionAccountId: position.predictionAccount?.accountId ?? MANAGED_ACCOUNT_ID,
  };
}

function getHip4Sale(
  position: PredictionPosition,
  price = EVEN_PRICE,
): Hip4BuyInputActionPayload | undefined {
  const { question, tokenId = '', hip4OutcomeId: outcomeId, hip4OutcomeSide: side } = position;
  if (!finitePositionNumber(outcomeId) || !side) return undefined;
  const priceOf = (one: typeof side, listed: number | undefined) =>
    finitePositionNumber(listed) ? listed : one === side ? price : 1 - price;
  return {
    eventTitle: question,
    outcomeId,
    side,
    action: 'sell',
    quoteAsset: position.hip4QuoteAsset ?? HIP4_QUOTE_ASSET,
    yesPrice: priceOf('YES', position.hip4YesPrice),
    noPrice: priceOf('NO', position.hip4NoPrice),
    sideNames: position.hip4SideNames ?? ['Yes', 'No'],
    yesCoin: position.hip4YesCoin ?? tokenId,
    noCoin: position.hip4NoCoin ?? tokenId,
  };
}
