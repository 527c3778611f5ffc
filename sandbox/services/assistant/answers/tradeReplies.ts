/*
 * Answers a wish to buy by preparing a draft for review; no order is placed here. The path runs
 * from meantBy, which finds the markets, through readWish and sideIn, which read size, price and
 * outcome from the words, to review, which builds the draft. If several markets or both sides
 * remain possible, trade stops early and offers choices that carry the size along, so that a
 * choice sent back can be read by the same functions. What was not said is listed in missingFields
 * instead of being assumed.
 */
import type { AssistantDraftPayload } from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import { eventImage } from '../../../world/markets/unified.ts';
import { isTrading, quoteOf } from '../../../world/markets/world.ts';
import { cashOf } from '../../../world/money/pockets.ts';
import { walkBook } from '../../../world/venue/venueAccount.ts';
import { priceOf } from './accounts.ts';
import { draft } from './drafts.ts';
import { leadersOf, marketCard } from './marketCards.ts';
import { aboutMarket } from './marketReplies.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { aboutOf } from './search.ts';
import { liveSource } from './sources.ts';
import { includesName, marketsOf, namedIn, type Pick, shortName } from './subjects.ts';
import { cents, choices, count, dollars, spendable } from './wording.ts';

/** What somebody said about the order they want. */
interface Wish {
  /**
   * Kept as the digits that were said and handed to the draft unchanged; it becomes a number only
   * for sums and wording.
   */
  amount?: string;
  unit?: 'VALUE' | 'SHARES';
  strategy?: 'MARKET' | 'LIMIT';
  limitPrice?: number;
}

/**
 * One captured number. The lookahead refuses a number that goes on, so "bet $1,000" gives no
 * amount rather than 1. The patterns built from it expect text in lower case.
 */
const NUMBER = String.raw`(\d+(?:\.\d+)?|\.\d+)(?!\d|,\d)`;
const VALUE = new RegExp(
  String.raw`\b(?:buy|bet|stake|put|spend|use|for|with a) (?:\$ ?${NUMBER}|${NUMBER} ?(?:\$|usdc?|dollars?))`,
);
/**
 * One word may stand between number and unit, as in "10 no shares".
 */
const SHARES = new RegExp(String.raw`\b${NUMBER} (?:\w+ )?shares?\b`);
/**
 * A number without a unit, as in "for 5". It fills the amount but leaves the unit open.
 */
const BARE = new RegExp(String.raw`\b(?:bet|stake|for) ${NUMBER}`);
/**
 * Two groups, because the scales differ: "at 34¢" fills the first and is divided by 100, "at
 * $0.34" fills the second and is already a share of a dollar.
 */
const PRICE = new RegExp(String.raw`\b(?:at|price of) \$?(?:${NUMBER} ?(?:¢|cents?)|(0?\.\d+))`);

export function readWish(text: string): Wish {
  const said = spoken(text);
  const [phrase = '', inCents, inDollars] = PRICE.exec(said) ?? [];
  const price = inCents ? Number(inCents) / 100 : Number(inDollars);
  // The price phrase is taken out before sizes are looked for, so that its digits cannot be read
  // as an amount.
  const rest = said.replace(phrase, ' ');
  const [, first, second] = VALUE.exec(rest) ?? [];
  const shares = SHARES.exec(rest)?.[1];
  const isLimit = phrase !== '' || /\blimit\b|\bset (a|my|the) price\b/.test(rest);
  // Dollars win over shares, and shares over a bare number. A named price makes it a limit order
  // even beside "now". A price outside 0 to 1, such as 100¢, is dropped but the order stays a
  // limit order, so review asks for the price. Without any price the number is NaN, which fails
  // both comparisons.
  return {
    amount: first ?? second ?? shares ?? BARE.exec(rest)?.[1],
    unit: (first ?? second) ? 'VALUE' : shares ? 'SHARES' : undefined,
    strategy: isLimit ? 'LIMIT' : /\bbuy now\b|\bmarket order\b|\bnow\b/.test(rest) ? 'MARKET' : undefined,
    limitPrice: price > 0 && price < 1 ? price : undefined,
  };
}

/** The outcome that the words name: by its own name, as yes or no, or by the market, whose Yes is then meant. */
export function sideIn(text: string, { market, outcome }: Pick): 0 | 1 | undefined {
  const title = market.groupItemTitle?.toLowerCase() ?? '';
  // The market's own title goes first, since it may contain a side. In "buy yes on no change" the
  // "no" of the title "No change" would otherwise name both sides at once.
  const rest = spoken(text).replace(title, ' ');
  const isNamed = (side: 0 | 1) =>
    includesName(rest, market.outcomes[side]) || includesName(rest, side === 0 ? 'yes' : 'no');
  const [first, second] = [isNamed(0), isNamed(1)];
  // Only a single named side decides. With both or neither, the side that the pick brought along
  // is used, and after that the Yes of a market named by its title.
  if (first !== second) return first ? 0 : 1;
  const isYesMeant = !first && title !== '' && includesName(text, title) && hasYesAndNo(market);
  return outcome ?? (isYesMeant ? 0 : undefined);
}

const hasYesAndNo = ({ outcomes }: Pick['market']) => outcomes[0] === 'Yes';

/** The app repeats in brackets, and in the sentences after it, what is still open. */
const spoken = (text: string) =>
  text.replace(/\([^)]*\)/g, ' ').replace(/\b(ask only for|preserve every).*$/, ' ');

/** The markets that may be meant: those that are named, by themselves or by a side that is no Yes or No. */
function meantBy(question: Question): Pick[] {
  // An event may have many markets, so only its leaders are considered; other subjects give all
  // that marketsOf finds.
  const { sandbox, text } = question;
  const all = aboutOf(question).flatMap((subject): Pick[] =>
    subject.kind === 'event'
      ? leadersOf(question, subject.event).map((market) => ({ market }))
      : marketsOf(sandbox, subject),
  );
  // Other venues have some of the same questions, but only this one's can be bought from an answer.
  const reviewable = all.filter(({ market }) => market.event.platform === 'polymarket');
  // If no market can be bought from an answer, the others are kept, so that review can still show
  // one and lead to its page.
  const open = reviewable.length > 0 ? reviewable : all;
  const named = namedIn(text, open, ({ market }) => shortName(market));
  const [main] = named;
  // namedIn gives back the whole list when nothing was named, so equal lengths mean that the words
  // narrowed nothing down. Yes/No markets then stay as they are, and trade offers a choice among
  // them.
  if (!main || named.length < open.length || hasYesAndNo(main.market)) return named;
  // A game begins with who wins it; its other bets are meant only by their own sides.
  const bySide = open.find((pick) => sideIn(text, pick) !== undefined);
  return [bySide ?? main];
}

/** Prepares a purchase. Whatever was not said stays open: the app asks for it. */
export function trade(question: Question): Reply | undefined {
  const { text } = question;
  // Without a market there is no reply at all; the caller gets undefined.
  const picks = meantBy(question);
  const [pick] = picks;
  if (!pick) return undefined;
  const wish = readWish(text);
  // Worded so that readWish understands it when a choice comes back: " for 10 shares" is read as
  // 10 SHARES again.
  const size = wish.amount
    ? ` for ${wish.unit === 'SHARES' ? count(Number(wish.amount), 'share') : `$${wish.amount}`}`
    : '';
  if (picks.length > 1) {
    // At most three are offered, and cards and choices come from the same slice, so they stay in
    // step.
    const offered = picks.slice(0, 3);
    const cards = offered.map(({ market }) => marketCard(question, market));
    return reply(
      [
        'There is more than one market here.',
        choices(offered.map(({ market }) => `Buy ${market.outcomes[0]} on ${shortName(market)}${size}`)),
      ],
      { cards, sources: cards.slice(0, 1).map(liveSource) },
    );
  }
  const side = sideIn(text, pick);
  if (side === undefined) {
    const card = marketCard(question, pick.market);
    const options = pick.market.outcomes.map((name) => `Buy ${name}${size}`);
    return reply([`Both sides of **${pick.market.question}** can be bought.`, choices(options)], {
      cards: [card],
      sources: [liveSource(card)],
    });
  }
  return review(question, { market: pick.market, outcome: side }, wish);
}

/**
 * Market and side are settled by now. Another platform's market gets a link to its page; a closed
 * one gets a draft that is marked unavailable; an open one gets a draft with the live price and,
 * if needed, a way to add funds.
 */
function review(question: Question, place: Required<Pick>, wish: Wish): Reply {
  const { sandbox, person, origin } = question;
  const { market, outcome } = place;
  const { event } = market;
  const name = market.outcomes[outcome];
  if (event.platform !== 'polymarket') {
    const { cards, sources, text } = aboutMarket(question, market);
    const open = draft(question, 'open_market', 'Open this market', {
      platform: event.platform,
      slug: market.slug,
    });
    return reply([text, 'It is traded on its own page.'], { cards: [...cards, open], sources });
  }
  const isOpen = isTrading(sandbox, market);
  // A limit price is cut down to a multiple of this tick: with a tick of 0.01, 0.3355 becomes
  // 0.33. The small addition is needed because 0.29 / 0.01 comes out just below 29 and would be
  // cut to 0.28. A price under one tick becomes 0, then undefined, and is asked for.
  const { tick } = quoteOf(sandbox, market);
  // Never more than was said.
  const limitPrice =
    wish.strategy === 'LIMIT' && wish.limitPrice !== undefined
      ? Number((Math.floor(wish.limitPrice / tick + 1e-6) * tick).toFixed(4)) || undefined
      : undefined;
  // The price is missing only for a limit order; a market order is complete without one.
  const missingFields = [
    ...(wish.amount ? [] : ['amount']),
    ...(wish.unit ? [] : ['sizeUnit']),
    ...(wish.strategy ? [] : ['orderStrategy']),
    ...(wish.strategy === 'LIMIT' && limitPrice === undefined ? ['limitPrice'] : []),
  ];
  // A closed market is unavailable whatever else is missing. YES and NO stand for the first and
  // second outcome, also where the outcomes have other names.
  const payload: AssistantDraftPayload = {
    slug: market.slug,
    unifiedMarketId: `polymarket:${market.id}`,
    conditionId: market.conditionId,
    outcomeTokenId: market.tokenIds[outcome],
    oppositeOutcomeTokenId: market.tokenIds[outcome === 0 ? 1 : 0],
    outcomeIndex: outcome,
    eventTitle: event.title,
    imageUrl: `${origin}${eventImage(event)}`,
    side: 'BUY',
    outcomeSide: outcome === 0 ? 'YES' : 'NO',
    amount: wish.amount,
    sizeUnit: wish.unit,
    orderStrategy: wish.strategy,
    limitPrice,
    indicativePrice: priceOf(sandbox, place),
    acceptingOrders: isOpen,
    readiness: !isOpen ? 'unavailable' : missingFields.length > 0 ? 'needs_input' : 'ready',
    ...(!isOpen && { unavailableCode: 'MARKET_CLOSED' }),
    missingFields,
  };
  const card = draft(
    question,
    'review_prediction_trade',
    `Buy ${name}`,
    payload,
    isOpen ? event.endsAt : undefined,
  );
  // Leaves before cash and order book are read, as neither matters for a closed market.
  if (!isOpen) {
    return reply([`**${market.question}** takes no orders any more, so there is nothing to buy.`], {
      cards: [card],
      sources: [liveSource(card)],
    });
  }

  // Only a size in dollars can be checked against the cash. For shares this stays undefined, and
  // no shortage is reported.
  const spend = wish.unit === 'VALUE' ? Number(wish.amount) : undefined;
  const { free } = cashOf(sandbox, person.id).polymarket;
  // Cash is a bigint in millionths of a dollar, so 12.5 becomes 12500000n. Rounding up gives
  // BigInt the whole number it insists on and never understates the cost.
  const isShort = spend !== undefined && free < BigInt(Math.ceil(spend * 1e6));
  // The balance is told only when it falls short, so only then is the reply marked private.
  return reply(
    [
      `I prepared a purchase of ${name} on **${market.question}**. Nothing is bought before you have reviewed it.`,
      priceLine(question, place, spend, limitPrice),
      isShort && `You have ${spendable(Number(free) / 1e6)} to trade with there, so add funds first.`,
    ],
    {
      cards: isShort ? [card, draft(question, 'review_prediction_funding', 'Add funds')] : [card],
      sources: [liveSource(card)],
      isPrivate: isShort,
    },
  );
}

/** What the book would give for it at this moment. */
function priceLine({ sandbox }: Question, place: Required<Pick>, spend?: number, limitPrice?: number) {
  const { market, outcome } = place;
  // Without a limit the highest price below a dollar is used, 0.99 with a tick of 0.01, so that
  // the price shuts out no ordinary offer. The single share in the request is a filler: the number
  // of shares is told only when there is a sum to spend.
  const price = limitPrice ?? 1 - quoteOf(sandbox, market).tick;
  const wanted = { tokenId: market.tokenIds[outcome], side: 'BUY', price, shares: 1, spend } as const;
  const { takes, shares } = walkBook(sandbox, place, wanted);
  const [best] = takes;
  if (!best) {
    return limitPrice === undefined
      ? 'Nobody offers any shares at the moment.'
      : `Nobody sells at ${cents(limitPrice)} yet. The order would wait in the book.`;
  }
  const size = spend === undefined ? '' : `, and ${dollars(spend)} would buy about ${count(shares, 'share')}`;
  return `The live order book sells from ${cents(best.price)}${size}.`;
}
