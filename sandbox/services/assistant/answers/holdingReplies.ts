/*
 * Answers questions about one person's positions, Combos, orders and cash. The functions read the
 * sandbox's state through the account helpers, build cards from it, and word the paragraphs to go
 * with those cards. An exact match, such as a single open order or a single position in the
 * attached market, is handed to the detailed answer for that one thing; several matches become a
 * short list. Nothing is kept between calls. The cards also matter after the answer is sent,
 * because `reply` derives from them what the next question may refer to.
 */
import { resolutionOf } from '../../../world/markets/world.ts';
import type { HeldCombo } from '../../../world/venue/heldCombos.ts';
import type { Order, Position } from '../../../world/venue/venueAccount.ts';
import { isClaimable, openCombos, openPositions, ownOrders, priceOf, worthOf } from './accounts.ts';
import { draft } from './drafts.ts';
import { comboCard, comboFigures, orderCard, portfolioCard, positionCard } from './holdingCards.ts';
import { marketCard } from './marketCards.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { aboutOf } from './search.ts';
import { guide, liveSource } from './sources.ts';
import { marketsOf } from './subjects.ts';
import { bullets, cents, count, dollars, gain, percent, spendable } from './wording.ts';

/** What is told of the person's own account. */

type Extras = Parameters<typeof reply>[1];
/**
 * `isPrivate` comes after the spread, so no caller can switch it off through `extras`. `funding`
 * uses plain `reply` instead, as it reads nothing of the account.
 */
const privateReply = (paragraphs: Parameters<typeof reply>[0], extras: Extras = {}): Reply =>
  reply(paragraphs, { ...extras, isPrivate: true });

/**
 * Has three outcomes: nothing held any more, held in a decided market, and held in an undecided
 * one. With 50 shares bought for a cost of 30, the price paid is 30 / 50 = 0.60 a share; if they
 * are worth 36 now, the gain told is 6.
 */
export function aboutPosition(question: Question, position: Position): Reply {
  const { sandbox } = question;
  const { place, shares, cost } = position;
  const { market, outcome } = place;
  const name = `${market.outcomes[outcome]} on **${market.question}**`;
  // Must return before `cost / shares` below, which has no meaning at zero shares. The market's
  // card stands in for the position's.
  if (shares <= 0) {
    const card = marketCard(question, market);
    return privateReply([`You no longer hold ${name}.`], { cards: [card], sources: [liveSource(card)] });
  }
  const card = positionCard(question, position);
  const worth = worthOf(sandbox, position);
  // Chooses between the payout sentence and the one with the present price. For a decided market,
  // `!isDecided && …` yields `false`, which `reply` filters out, so no blank paragraph is left.
  const isDecided = resolutionOf(sandbox, market) !== undefined;
  return privateReply(
    [
      `You hold ${count(shares, 'share')} of ${name}.`,
      isDecided
        ? `The market has been decided, and they pay ${dollars(worth)}.`
        : `You paid ${cents(cost / shares)} a share, and one is worth ${cents(priceOf(sandbox, place))} now. That makes ${dollars(worth)} in all, ${gain(worth - cost)} against what you paid.`,
      !isDecided && `If it comes true, they pay ${dollars(shares)}. If not, they pay nothing.`,
      'The price is from the live order book, the rest from your account.',
    ],
    {
      cards: isClaimable(sandbox, position)
        ? [card, draft(question, 'review_claim', 'Claim your winnings')]
        : [card],
      sources: [liveSource(card)],
    },
  );
}

/**
 * The picks are worded from the card's own legs, so text and card agree. An open pick shows its
 * chance, with a missing price written as 0, and any other shows its status in lower case. The
 * payout is a dollar a share: 20 shares pay $20 if every pick wins.
 */
export function aboutCombo(question: Question, combo: HeldCombo): Reply {
  const card = comboCard(question, combo);
  const { shares, value, pnl } = comboFigures(question, combo);
  return privateReply(
    [
      `Your Combo needs all ${combo.legs.length} of its picks to win:`,
      bullets(
        card.legs.map(({ marketTitle, outcome, currentPrice, status }) =>
          status === 'Open'
            ? `${marketTitle} ${outcome}, ${percent(currentPrice ?? 0)}`
            : `${marketTitle} ${outcome}, ${String(status).toLowerCase()}`,
        ),
      ),
      shares > 0
        ? `By these odds it is worth about ${dollars(value)} (${gain(pnl)}). It pays ${dollars(shares)} if every pick wins.`
        : 'You hold no shares of it any more.',
    ],
    { cards: [card], sources: [liveSource(card), guide(question.sandbox, 'combos', 'How Combos pay')] },
  );
}

export function aboutOrder(question: Question, order: Order): Reply {
  const card = orderCard(question, order);
  // `== null` catches both null and undefined, keeping an unknown fill apart from a known fill of
  // 0, which reads "None". Only exactly 1 takes "is".
  const filled =
    card.matchedShares == null
      ? 'The venue has not told yet how much of it was filled.'
      : `${card.matchedShares === 0 ? 'None' : count(card.matchedShares, 'share')} of its ${count(order.shares, 'share')} ${card.matchedShares === 1 ? 'is' : 'are'} filled.`;
  // Tested on the order's raw status, the same test that `orders` uses, and not on the card's
  // wording. It governs both the sentence about waiting and the draft for managing the order.
  const isOpen = order.status === 'LIVE';
  return privateReply(
    [
      `Your order to ${card.side.toLowerCase()} ${card.outcome} on **${card.title}** at ${cents(order.price)} is ${card.status.toLowerCase()}. ${filled}`,
      isOpen && 'The rest waits in the book until somebody takes that price, or until you cancel it.',
    ],
    {
      cards: isOpen ? [card, draft(question, 'open_order', 'Manage this order')] : [card],
      sources: [liveSource(card)],
    },
  );
}

/**
 * An attached order wins over everything else, and only the first attached one is used. Without
 * one, the live orders decide: none gives a plain sentence, one the full answer, more a list.
 */
export function orders(question: Question): Reply | undefined {
  const [order] = question.attached.flatMap((subject) => (subject.kind === 'order' ? [subject.order] : []));
  if (order) return aboutOrder(question, order);
  const open = ownOrders(question.sandbox, question.person).filter(({ status }) => status === 'LIVE');
  const [only] = open;
  if (only && open.length === 1) return aboutOrder(question, only);
  if (!only) return privateReply(['You have no open orders.']);
  // Nothing is sorted here, so "The latest" rests on the order in which `ownOrders` returns them.
  // The count in the text covers all: with 7 open orders it says 7 and lists 5.
  const cards = open.slice(0, 5).map((one) => orderCard(question, one));
  const lines = cards.map(
    ({ side, outcome, title, price }) => `${side} ${outcome} at ${cents(price ?? 0)}: ${title}`,
  );
  return privateReply([`You have ${open.length} open orders. The latest:`, bullets(lines)], {
    cards,
    sources: cards.slice(0, 1).map(liveSource),
  });
}

export function cash(question: Question): Reply {
  const card = portfolioCard(question);
  // Has to agree with the $1 named in the sentence below: 0.99 counts as empty and brings the
  // draft for adding funds, exactly 1 does not.
  const isEmpty = card.availableCash < 1;
  return privateReply(
    [
      `You have ${spendable(card.availableCash)} to trade with.`,
      isEmpty
        ? 'That is too little for an order, which begins at $1.'
        : 'What your open orders have reserved is not counted.',
    ],
    {
      cards: isEmpty ? [card, draft(question, 'review_prediction_funding', 'Add funds')] : [card],
      sources: [liveSource(card)],
    },
  );
}

export const funding = (question: Question): Reply =>
  reply(['You can add money from a card, a bank or another wallet. It is there for your next order.'], {
    cards: [draft(question, 'review_prediction_funding', 'Add funds')],
    sources: [guide(question.sandbox, 'funding', 'Adding funds')],
  });

export function claims(question: Question): Reply {
  const { sandbox, person } = question;
  const won = openPositions(sandbox, person).filter((position) => isClaimable(sandbox, position));
  if (won.length === 0) {
    return privateReply(['Nothing waits to be claimed. Won Combos are paid out by themselves.']);
  }
  // Summed over everything claimable, before the cards are cut to five. With 7 won positions the
  // sum covers all 7 while 5 are shown, and a single claim draft follows them.
  const sum = won.reduce((total, position) => total + worthOf(sandbox, position), 0);
  const cards = won.slice(0, 5).map((position) => positionCard(question, position));
  return privateReply([`${dollars(sum)} from ${count(won.length, 'decided market')} waits to be claimed.`], {
    cards: [...cards, draft(question, 'review_claim', 'Claim your winnings')],
    sources: cards.slice(0, 1).map(liveSource),
  });
}

export function selling(question: Question): Reply {
  const { sandbox, person } = question;
  // `aboutOf` also looks at the words of the question and at earlier subjects, so a market need
  // not be attached here, unlike in `holdings`.
  const markets = aboutOf(question).flatMap((subject) => marketsOf(sandbox, subject));
  const held = openPositions(sandbox, person);
  const meant = held.filter(({ place }) => markets.some(({ market }) => market === place.market));
  // If none of the markets meant is held, this falls back to everything held. Asked about market A
  // while holding only B and C, the person sees B and C.
  const cards = (meant.length > 0 ? meant : held)
    .slice(0, 3)
    .map((position) => positionCard(question, position));
  if (cards.length === 0) return privateReply(['You hold no position that could be sold.']);
  return privateReply(
    ['You sell on the position itself, where you see what the book pays before you confirm.'],
    {
      cards: [...cards, draft(question, 'open_position', 'Manage your positions')],
      sources: cards.slice(0, 1).map(liveSource),
    },
  );
}

/** Everything they hold, or what they hold of the market that the question is about. */
export function holdings(question: Question): Reply | undefined {
  const { sandbox, person, attached } = question;
  // An attached position or Combo is left to the caller, which must be ready for `undefined`.
  if (attached.some(({ kind }) => kind === 'position' || kind === 'combo')) return undefined;
  const markets = attached.flatMap((subject) => marketsOf(sandbox, subject)).map(({ market }) => market);
  if (markets.length > 0) {
    // Compares market objects by identity, so both sides must come from the same sandbox
    // catalogue.
    const held = openPositions(sandbox, person).filter(({ place }) => markets.includes(place.market));
    const [position] = held;
    // Taking the single position out here leaves only zero, or two and more, for the wording
    // below, which is why "positions" can be a fixed plural. With zero, cards and sources are both
    // empty.
    if (position && held.length === 1) return aboutPosition(question, position);
    const cards = held.map((one) => positionCard(question, one));
    return privateReply(
      [held.length === 0 ? 'No, you hold nothing here.' : `Yes, you hold ${held.length} positions here.`],
      { cards, sources: cards.slice(0, 1).map(liveSource) },
    );
  }

  const card = portfolioCard(question);
  const combos = openCombos(sandbox, person);
  // Takes the first three in the card's own order, so "The largest" depends on how `portfolioCard`
  // sorts them. Entries without an `outcome` are listed by title alone.
  const largest = card.positions
    .slice(0, 3)
    .map(({ title, currentValue, ...position }) =>
      ['outcome' in position ? `${title} ${position.outcome}` : title, dollars(currentValue)].join(': '),
    );
  return privateReply(
    [
      `Your account is worth ${dollars(card.totalValue)}, ${spendable(card.availableCash)} of it cash that you can trade with.`,
      card.positions.length === 0
        ? 'You hold no positions yet.'
        : `Your ${count(card.positions.length, 'position')} stand at ${gain(card.openPnl)} against what you paid. The largest:`,
      bullets(largest),
    ],
    {
      cards: [card, ...combos.slice(0, 1).map((combo) => comboCard(question, combo))],
      sources: [liveSource(card)],
    },
  );
}
