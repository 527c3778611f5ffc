import { drift, hashText, logit, normalBelow, sigmoid } from '../noise.ts';
import { assetPrice, usualMove } from '../tokens/assets.ts';
import { HOUR, type WorldEvent } from './catalogue/worldModel.ts';
import { lineChances } from './gameOdds.ts';
import { roundPrice } from './roundPrice.ts';

/** Opinion hardens over the last tenth of an event's life, until only one answer is left. */
function resolve(event: WorldEvent, at: number): number {
  const left = (event.endsAt - at) / (event.endsAt - event.startsAt);
  if (left >= 0.1) return 1;
  return left <= 0 ? 400 : 1 + 9 * (1 - left / 0.1) ** 2;
}

const seeds = new WeakMap<WorldEvent, number>();
function seedOf(event: WorldEvent): number {
  let seed = seeds.get(event);
  if (seed === undefined) {
    seed = hashText(event.slug);
    seeds.set(event, seed);
  }
  return seed;
}

/** The chance that an asset ends above a price. */
function chanceAbove(
  asset: string,
  mark: number,
  { endsAt }: WorldEvent,
  at: number,
  priceAt = (moment: number) => assetPrice(asset, moment),
): number {
  const end = Math.min(at, endsAt);
  const reach = end >= endsAt ? 1e-9 : usualMove(asset, endsAt - end);
  return normalBelow(Math.log(priceAt(end) / mark) / reach || 1e-3);
}

/** Looks at the price once an hour, from the start on: what was touched once stays so. */
function chanceToTouch(asset: string, target: number, event: WorldEvent, at: number): number {
  const end = Math.min(at, event.endsAt);
  const isRise = target > assetPrice(asset, event.startsAt);
  for (let hour = event.startsAt; hour <= end; hour += HOUR) {
    if (assetPrice(asset, hour) >= target === isRise) return 1;
  }
  if (end >= event.endsAt) return 0;
  const way = Math.abs(Math.log(assetPrice(asset, end) / target));
  // A price that can still turn back reaches a mark twice as often as it ends beyond.
  return Math.min(2 * normalBelow(-way / usualMove(asset, event.endsAt - end)), 1);
}

/** The chance of each market's first outcome at any moment, past or present. */
export function chancesAt(event: WorldEvent, at: number): number[] {
  const { odds } = event;
  const moment = odds.kind === 'game' ? at : Math.max(at, event.startsAt);
  const opinion = (index: number) => drift(seedOf(event) + index * 104_729, moment, event.nerves);
  const firmness = resolve(event, moment);
  switch (odds.kind) {
    case 'single':
      return [sigmoid((logit(odds.chance) + opinion(0) * 0.7) * firmness)];
    case 'exclusive': {
      const leanings = odds.chances.map(
        (chance, index) => (Math.log(chance) + opinion(index) * 0.55) * firmness,
      );
      const strongest = Math.max(...leanings);
      const weights = leanings.map((leaning) => Math.exp(leaning - strongest));
      const sum = weights.reduce((total, weight) => total + weight, 0);
      return weights.map((weight) => weight / sum);
    }
    case 'ladder': {
      const centre = odds.centre + opinion(0) * odds.scale * 0.6;
      return odds.rungs.map((rung) => sigmoid(((centre - rung) / odds.scale) * 1.6 * firmness));
    }
    case 'price':
      return odds.rungs.map((mark) => chanceAbove(odds.asset, mark, event, moment));
    case 'round': {
      const mark = roundPrice(odds, event.startsAt);
      return [chanceAbove(odds.asset, mark, event, moment, (at) => roundPrice(odds, at))];
    }
    case 'ranges': {
      const above = odds.edges.map((edge) => chanceAbove(odds.asset, edge, event, moment));
      return [1, ...above].map((chance, index) => chance - (above[index] ?? 0));
    }
    case 'touch':
      return [chanceToTouch(odds.asset, odds.target, event, moment)];
    case 'between': {
      const price = assetPrice(odds.asset, Math.min(moment, event.endsAt));
      return [Math.min(Math.max((price - odds.low) / (odds.high - odds.low), 0), 1)];
    }
    case 'game': {
      const played = (at - event.startsAt) / (event.endsAt - event.startsAt);
      // One mood for all events of the game.
      const mood = drift(hashText(odds.game.gameId), at, 2);
      return lineChances(odds.game, played, mood);
    }
  }
}
