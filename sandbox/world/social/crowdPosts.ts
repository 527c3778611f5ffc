/*
 * Turns what the crowd trades and holds into posts. `newCrowdPosts` takes the trades added since
 * its last call and at most one thesis for each talked market and ended day, then moves its marks
 * on, so a post is handed out once and the caller has to keep it. Whether somebody posts, what
 * they write and how they show amounts are drawn from hashes, not at random, so the same trade
 * gives the same post.
 */
import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { DAY, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { holdersOf } from '../markets/marketViews.ts';
import { tradingQuote } from '../markets/quotes.ts';
import { chanceAt, hashText } from '../noise.ts';
import { type CrowdTrade, crowdTrades, newSpans, talkedMarkets } from './crowdTrades.ts';
import { crowdMembers, type Member } from './members.ts';
import type { Post, SizeVisibility, ThesisType } from './postModel.ts';

const NOTES = {
  BUY: [
    'The price looks too low to me.',
    'Adding a little here.',
    'I keep buying this one on weak days.',
    'Small stake, long patience.',
  ],
  SELL: ['Taking some off the table.', 'The easy part is over.', 'Better prices elsewhere.'],
  leaning: [
    'I would pay more than this.',
    'The crowd is late here.',
    'Held this for a while and still like it.',
  ],
  context_only: [
    'Read the rules before you trade this: they decide more than the headline.',
    'Worth watching how thin the book gets at night.',
  ],
} as const;

/**
 * The factor 1.8 reaches past the end of the list, which leaves some posts without a note. With
 * four notes, a chance of 0.5 picks index 3, the last one, and 0.6 gives index 4, so null.
 */
const noteFor = (kind: keyof typeof NOTES, seed: number): string | null =>
  NOTES[kind][Math.floor(chanceAt(seed, 1) * NOTES[kind].length * 1.8)] ?? null;

const byWallet = new Map(crowdMembers().map((member) => [member.walletAddress, member]));

/** Everybody shows amounts in the way they have chosen once. */
function sizeVisibilityOf({ walletAddress }: Member): SizeVisibility {
  const luck = chanceAt(hashText(walletAddress), 26);
  return luck < 0.55 ? 'exact' : luck < 0.85 ? 'bucket' : 'hidden';
}

/** Some publish whatever they trade, most only now and then. */
function isPublished({ walletAddress }: Member, tradeId: string): boolean {
  const habit = chanceAt(hashText(walletAddress), 27) < 0.35 ? 1 : 0.15;
  // Hashed by trade and not by wallet, so that each trade of an occasional publisher is decided on
  // its own.
  return chanceAt(hashText(tradeId), 1) < habit;
}

function postOfTrade({ market, trade, wallet }: CrowdTrade): Post[] {
  const author = byWallet.get(wallet);
  // Wallets that belong to no member of the crowd post nothing.
  if (!author || !isPublished(author, trade.id)) return [];
  return [
    {
      id: digest('post', trade.id).slice(0, 24),
      authorId: author.userId,
      source: `trade/${trade.id}`,
      createdAt: trade.at,
      executedAt: trade.at,
      market,
      outcome: trade.outcome,
      price: trade.price,
      trade: { action: trade.side, shares: trade.shares, hash: trade.id },
      commentary: noteFor(trade.side, hashText(`note/${trade.id}`)),
      visibility: 'public',
      sizeVisibility: sizeVisibilityOf(author),
    },
  ];
}

/** Once a day one of a market's large holders writes why they hold it, or what others should know. */
function thesisOf(sandbox: Sandbox, market: WorldMarket, { from, to }: { from: number; to: number }): Post[] {
  // The day's start is part of the seed, so holder, side and text are drawn anew for each day.
  const seed = hashText(`thesis/${market.conditionId}/${from}`);
  const outcome = chanceAt(seed, 1) < 0.6 ? 0 : 1;
  // One of the first six holders; if the list is shorter than the place drawn, the day has no
  // thesis.
  const holder = holdersOf(sandbox, market, outcome)[Math.floor(chanceAt(seed, 2) * 6)];
  const author = holder && byWallet.get(holder.wallet);
  if (!author) return [];
  const createdAt = Math.floor(from + (to - from) * chanceAt(seed, 3));
  const first = tradingQuote(market, createdAt).price;
  // The quote is for outcome 0, so the other side costs the rest: 0.37 becomes 0.63. Rounding
  // removes the floating-point tail of the subtraction.
  const price = Number((outcome === 0 ? first : 1 - first).toFixed(4));
  const leaning: ThesisType = outcome === 0 ? 'leaning_yes' : 'leaning_no';
  const thesisType = chanceAt(seed, 4) < 0.25 ? 'context_only' : leaning;
  // Both leanings share one list of notes.
  const kind = thesisType === 'context_only' ? thesisType : 'leaning';
  return [
    {
      id: digest('thesis', author.userId, market.conditionId).slice(0, 24),
      authorId: author.userId,
      source: `market/${market.conditionId}`,
      createdAt,
      executedAt: null,
      market,
      outcome,
      price,
      thesisType,
      commentary: noteFor(kind, seed) ?? NOTES[kind][0],
      visibility: 'public',
      sizeVisibility: sizeVisibilityOf(author),
      ...(chanceAt(seed, 5) < 0.6 && { positionUsd: holder.shares * price }),
    },
  ];
}

/**
 * `trades` counts how much of the crowd's list has been read. `seen` is separate from the map that
 * `crowdTrades` keeps, since spans of a day and of two hours are numbered differently.
 */
const read = defineState(() => ({ trades: 0, seen: new Map<string, number>() }));

/** What the crowd has published since this was last asked: trades of theirs, and theses on what they hold. */
export function newCrowdPosts(sandbox: Sandbox): Post[] {
  // Takes the old count before it is overwritten below: with 100 read and 130 found, the last 30
  // become posts. This relies on the list growing only at its end.
  const { trades, seen } = read(sandbox);
  const all = crowdTrades(sandbox);
  read(sandbox).trades = all.length;
  // Asking for the spans also marks them as seen, so a second call at the same moment finds no new
  // theses.
  const theses = talkedMarkets(sandbox).flatMap((market) =>
    newSpans(sandbox, seen, market, DAY).flatMap((span) => thesisOf(sandbox, market, span)),
  );
  return [...all.slice(trades).flatMap(postOfTrade), ...theses];
}
