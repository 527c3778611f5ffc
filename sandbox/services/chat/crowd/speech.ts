import type { Chance } from '../../../random.ts';
import { DAY, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { tradingQuote } from '../../../world/markets/quotes.ts';
import { opensAt } from '../../../world/markets/world.ts';
import { AGAINST, AS_GOOD_AS_DECIDED, FALLEN, FOR, RISEN, THOUGHTS, TOPICS } from './lines.ts';

/** What a share of the first outcome cost at that moment. */
function priceAt(market: WorldMarket, at: number): number {
  const { event } = market;
  return tradingQuote(market, Math.min(Math.max(at, opensAt(event)), event.endsAt)).price;
}

/** Whether there was anything left to say about the odds. */
export function isOpenQuestion(market: WorldMarket, at: number): boolean {
  const price = priceAt(market, at);
  return at < market.event.endsAt && price > 0.06 && price < 0.94;
}

const inCents = (price: number) => `${Math.min(Math.max(Math.round(price * 100), 1), 99)}¢`;

/** A line with the names and the prices that the market had at that moment. */
export function fillIn(line: string, market: WorldMarket, at: number): string {
  const { question, groupItemTitle, outcomes } = market;
  const price = priceAt(market, at);
  const values: Record<string, string> = {
    it: groupItemTitle ?? outcomes[0],
    other: outcomes[1],
    price: inCents(price),
    against: inCents(1 - price),
    lower: inCents(price * 0.9 - 0.01),
    move: inCents(Math.abs(price - priceAt(market, at - DAY))),
    question,
  };
  return line.replace(/\{(\w+)\}/g, (_, name: string) => values[name] ?? '');
}

export interface Remark {
  line: string;
  /** The outcome that the speaker comes out for. */
  call?: 0 | 1;
}

/** What somebody who leans towards an outcome says about a market in its own room. */
export function remarkOn(market: WorldMarket, at: number, chance: Chance, leaning: 0 | 1): Remark {
  if (!isOpenQuestion(market, at)) return { line: chance.pick(AS_GOOD_AS_DECIDED) };
  const luck = chance.next();
  if (luck < 0.45) return { line: chance.pick(leaning === 0 ? FOR : AGAINST), call: leaning };
  const topics = market.event.tags.flatMap((tag) => TOPICS[tag] ?? []);
  if (luck < 0.6 && topics.length > 0) return { line: chance.pick(topics) };
  const move = priceAt(market, at) - priceAt(market, at - DAY);
  if (luck < 0.7 && Math.abs(move) >= 0.015) return { line: chance.pick(move > 0 ? RISEN : FALLEN) };
  return { line: chance.pick(THOUGHTS) };
}
