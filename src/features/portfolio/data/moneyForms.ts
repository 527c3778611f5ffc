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

/** Those of them that are not held in the same number among the others. */
function listChanged(positions: Money['positions'], others: Money['positions']): Money['positions'] {
  const sizes = new Map(others.map(({ id, size }) => [id, size]));
  return positions.filter(({ id, size }) => !sizes.has(id) || sizes.get(id) !== size);
}

/** How much more there is in all. What is held as before counts the same, whatever its price is by now. */
function getGain(before: Money, now: Money, prices: PositionPrices): number {
  const worth = (positions: Money['positions']) =>
    positions.reduce((sum, position) => sum + (getPositionValue(position, prices) ?? 0), 0);
  const [come, gone] = [
    listChanged(now.positions, before.positions),
    listChanged(before.positions, now.positions),
  ];
  return getDollars(now) - getDollars(before) + worth(come) - worth(gone);
}

/** Of what has moved, this can be lost between the price that was paid and the bid. */
const MOST_SPREAD = 0.1;
/** And this when winnings are collected. */
const MOST_FEE = 0.02;
const CENT = 0.01;

/**
 * Whether money has at most changed its form between two readings. What is bought, sold or collected leaves the total as
 * it was; where that has moved, one of the two sides has not heard of the change yet, or money has come or gone. A payout that
 * is on its way can be small beside others that have come: then only a cent is the same.
 */
export function staysTheSame(
  before: Money,
  now: Money,
  prices: PositionPrices,
  isCollecting: boolean,
): boolean {
  if (describeMoney(before) === describeMoney(now)) return true;
  const moved = isCollecting ? 0 : Math.abs(getDollars(now) - getDollars(before));
  return Math.abs(getGain(before, now, prices)) <= Math.max(moved * MOST_SPREAD, CENT);
}

/** Whether more dollars have come than all that was held could have brought: at least some of them are new money. */
export function hasNewMoney(before: Money, now: Money, prices: PositionPrices): boolean {
  const values = before.positions.map((position) => getPositionValue(position, prices));
  if (values.includes(undefined)) return false;
  const worth = values.reduce<number>((sum, value = 0) => sum + value, 0);
  return getDollars(now) - getDollars(before) > worth * (1 + MOST_SPREAD) + CENT;
}

/** Whether what there is more now can be the payouts of these positions, or of some of them, whose shares still stand. */
export function canBePayout(before: Money, now: Money, collecting: readonly string[]): boolean {
  const payouts = before.positions.flatMap((position) =>
    collecting.includes(position.id) ? (getPositionValue(position, new Map()) ?? 0) : [],
  );
  const gained = getGain(before, now, new Map());
  const most = payouts.reduce((sum, payout) => sum + payout, 0);
  const fees = (getDollars(now) - getDollars(before)) * MOST_FEE;
  const least = Math.min(...payouts) * (1 - MOST_SPREAD) - fees;
  return gained > CENT && gained >= least && gained <= most + CENT;
}
