import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation } from '@/core/positions/presentation';
import { getPositionLivePrice, type PositionPrices } from '@/features/positions/prices/positionPrices';

/** All forms in which an account's money stands, as they were read together. In dollars. */
export interface Money {
  cash: number;
  /** What buy orders hold back. */
  inOrders: number;
  positions: readonly PredictionPosition[];
}

/** A position's value as its row shows it; missing when nobody knows its worth. */
export function getPositionValue(position: PredictionPosition, prices: PositionPrices): number | undefined {
  const { status, tokenId = '' } = position;
  // What a decided market pays is in the position. Its last bids are no price any more.
  const livePrice = status === 'resolved' ? null : getPositionLivePrice(prices.get(tokenId));
  return getPositionPresentation(position, livePrice).value;
}

const describeShares = ({ positions }: Money): string =>
  positions
    .map(({ id, size }) => `${id}=${size}`)
    .sort()
    .join();

/** Changes with every dollar that moves and every share that is traded, and not with the prices. */
export const describeMoney = (money: Money): string =>
  `${money.cash},${money.inOrders},${describeShares(money)}`;

const getDollars = ({ cash, inOrders }: Money): number => cash + inOrders;

/** Whether dollars have moved and shares, too: both sides have heard of something. */
export const haveBothMoved = (before: Money, now: Money): boolean =>
  getDollars(before) !== getDollars(now) && describeShares(before) !== describeShares(now);

/** Whether there are shares that were not there before: their side has heard of the change. */
export function haveSharesCome(before: Money, now: Money): boolean {
  const sizes = new Map(before.positions.map(({ id, size = 0 }) => [id, size]));
  return now.positions.some(({ id, size = 0 }) => size > (sizes.get(id) ?? 0));
}

/** Of what has moved, this can be lost between the price that was paid and the bid. */
const MOST_SPREAD = 0.1;
const CENT = 0.01;

/**
 * Whether money has at most changed its form between two readings. What is bought, sold or collected leaves the total as
 * it was; where that has moved, one of the two sides has not heard of the change yet, or money has come or gone.
 */
export function staysTheSame(before: Money, now: Money, prices: PositionPrices): boolean {
  if (describeMoney(before) === describeMoney(now)) return true;
  const total = (money: Money) =>
    money.positions.reduce(
      (sum, position) => sum + (getPositionValue(position, prices) ?? 0),
      getDollars(money),
    );
  const moved = Math.abs(getDollars(now) - getDollars(before));
  return Math.abs(total(now) - total(before)) <= Math.max(moved * MOST_SPREAD, CENT);
}

/** Whether more dollars have come than all that was held could have brought: at least some of them are new money. */
export function hasNewMoney(before: Money, now: Money, prices: PositionPrices): boolean {
  const values = before.positions.map((position) => getPositionValue(position, prices));
  if (values.includes(undefined)) return false;
  const worth = values.reduce<number>((sum, value = 0) => sum + value, 0);
  return getDollars(now) - getDollars(before) > worth * (1 + MOST_SPREAD) + CENT;
}

/** Whether the dollars that have come can be the payouts of these positions, or of some of them. */
export function canBePayout(before: Money, now: Money, collecting: readonly string[]): boolean {
  const payouts = before.positions.flatMap((position) =>
    collecting.includes(position.id) ? (getPositionValue(position, new Map()) ?? 0) : [],
  );
  const gained = getDollars(now) - getDollars(before);
  const most = payouts.reduce((sum, payout) => sum + payout, 0);
  return gained >= Math.min(...payouts) * (1 - MOST_SPREAD) && gained <= most + CENT;
}
