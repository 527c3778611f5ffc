import { drift, hashText, logit, normalBelow, sigmoid } from '../noise.ts';
import { assetPrice, usualMove } from '../tokens/assets.ts';
import type { WorldEvent } from './catalogue/worldModel.ts';
import { lineChance } from './games.ts';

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
    case 'round': {
      const end = Math.min(moment, event.endsAt);
      const price = assetPrice(odds.asset, end);
      const reach = end >= event.endsAt ? 1e-9 : usualMove(odds.asset, event.endsAt - end);
      const marks = odds.kind === 'price' ? odds.rungs : [assetPrice(odds.asset, event.startsAt)];
      return marks.map((mark) => normalBelow(Math.log(price / mark) / reach || 1e-3));
    }
    case 'game': {
      const played = (at - event.startsAt) / (event.endsAt - event.startsAt);
      const mood = drift(seedOf(event), at, 2);
      return odds.game.lines.map((line) => lineChance(odds.game, line, played, mood));
    }
  }
}
