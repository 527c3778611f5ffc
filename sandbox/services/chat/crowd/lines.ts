/**
 * What traders say. Filled in with the market at hand: {it} is the outcome that is asked about and {other} the one
 * against it, {price} and {against} what they cost, {lower} a better price, {question} what the market asks.
 */

/** For the first outcome. */
export const FOR = [
  'In on {it} at {price}. Adding if it dips to {lower}.',
  '{it} at {price} still looks cheap to me.',
  'Bought more {it} this morning. The market is slow on this one.',
  'Went with {it}. At {price} I only have to be right now and then.',
  'I keep waiting for a reason not to own {it} here. Nothing yet.',
];

/** For the second one. */
export const AGAINST = [
  'Took {other} at {against}. Everybody wants the exciting answer.',
  '{price} is rich for {it}. I am on the other side.',
  '{other} at {against}, and I will happily be early.',
  'The crowd loves {it}. I love {against} for {other}.',
];

/**
 * These take no side: none of them names {it} or {other}, so they suit a speaker of either
 * leaning. A line is remembered with its placeholders still in it, so the same one at a new price
 * counts as a repeat while it is among the last 14 said in the scene.
 */
export const THOUGHTS = [
  'Sold half at {price}, the rest rides to the end.',
  'The book gets thin quickly here. Limit orders only.',
  'Read the rules twice before you size up. The wording matters on this one.',
  'What would change your mind? For me it is one bad headline.',
  'Somebody keeps taking everything up to {price}. Patient money.',
  'I have a number in my head and {price} is very close to it. Staying out.',
  'Spread is fine now. It was not an hour ago.',
  'Moved my order to {lower}. If it fills, it fills.',
  'Good market to be boring in.',
];

/**
 * Fit only a price that has gone up. The words carry the direction, so {move} has to read as a
 * bare size: a minus sign in it would give "Up -4".
 */
export const RISEN = [
  'Up {move} since yesterday and I cannot find the news.',
  '{move} in a day. I sold a little into it.',
];
/**
 * The counterpart for a price that has gone down, with the direction again in the words. Both
 * lines can be among the last 14 said; speak then thinks again, up to 8 times, and lets a repeat
 * through if no fresh line turns up.
 */
export const FALLEN = [
  'Down {move} since yesterday. Overdone, if you ask me.',
  'Lost {move} in a day on nothing. Watching {lower}.',
];

/** By the tags of the event. */
export const TOPICS: Record<string, readonly string[]> = {
  politics: [
    'The polls barely moved and the price did. I know which one I trust.',
    'Turnout decides this, not the debate.',
    'Committee calendars tell you more than any speech.',
  ],
  economy: [
    'Everything here hangs on the next print.',
    'The bond market does not agree with {price}.',
    'Revisions, people. Look at the revisions.',
  ],
  finance: [
    'Earnings week. I would not hold full size through it.',
    'Closing auctions have been wild lately, mind the last minutes.',
  ],
  crypto: [
    'Funding is getting warm. Careful with size.',
    'Weekends move this more than weekdays do.',
    'I hedge this one with spot and sleep well.',
  ],
  sports: [
    'Waiting for the line-ups before I add.',
    'Priced as if it were already won. It never is.',
    'Away form is the whole story for me.',
  ],
  esports: ['Depends on the first map pick, as always.', 'They practise on this patch, the others do not.'],
  weather: [
    'Two models agree, the third is the odd one out.',
    'The station is by the water, it always reads lower.',
  ],
  tech: [
    'Supply chain chatter says sooner than people think.',
    'Launch dates slip. That is the whole thesis.',
  ],
  science: ['Peer review takes its time. So does this market.', 'One launch window missed and this halves.'],
  culture: [
    'Critics and voters are two different crowds.',
    'The streaming numbers are out on Friday, careful.',
  ],
};

/** For markets in which hardly anything is open any more. */
export const AS_GOOD_AS_DECIDED = [
  'This one is over. Waiting for the paperwork.',
  'Out. The last cents are not worth the wait.',
  'Nice while it lasted. On to the next.',
  'Somebody will still try to be the hero here.',
  'Collecting the last cents and calling it a day.',
];

/**
 * Drawn for about one remark in four outside post discussions, and not for the first one, which
 * has nothing to answer. The draw does not look at what was said last, so each line has to fit
 * after any remark; that is why none names a price or an outcome. Whoever says one does not show a
 * position with it.
 */
export const ANSWERS = [
  'What is your exit?',
  'Same here, just smaller.',
  'That is the part I keep coming back to as well.',
  'Disagree. The money moved before the news did.',
  'Saved. Let us see who was right.',
  'Good point about the timing.',
  'I was there last week. Then I read the rules.',
  'Fine, you talked me into ten shares.',
  'You said that last month, too. You were right, though.',
];

/** About some market, in rooms that are about none. */
export const ASIDES = [
  '“{question}” {price}. Too low or about right?',
  'Quiet book, good prices: “{question}”',
  'My whole week hangs on this one: “{question}”',
  '“{question}” I say {other}, at {against}.',
  'Out with a small win, I will take it. “{question}”',
  '{price}? Somebody explain that to me. “{question}”',
  'Half my size is in one market now. “{question}”',
];

/**
 * For rooms that are about no market, post or clan. After the first remark the chance is 3 in 8:
 * three quarters are not answers, and half of those are asides. A market is drawn for these lines
 * too but is not attached to the message, so a placeholder here would speak of a market that
 * readers cannot identify.
 */
export const SMALL_TALK = [
  'Three green days in a row. Suspicious.',
  'Do you size by the odds or by how sure you feel?',
  'By the odds. Feeling sure is how I lost January.',
  'Reminder to look at your old limit orders. I just found one from last week.',
  'Who else trades the late games half asleep?',
  'Best thing I did this year: a note for every trade, one line, before I buy.',
  'New here. The boring markets are the good ones, right?',
  'Took a day off. Missed nothing, apparently.',
  'If you cannot say why the other side is wrong, it might be you.',
  'Rebalanced, made coffee, touched nothing else. Progress.',
];

/** Under somebody's trade. */
export const REPLIES = [
  'Nice entry. How long do you hold it?',
  'I like the idea, not the price.',
  'Followed you into this one, with a tenth of the size.',
  'What makes you so sure about the timing?',
  'On the other side of this. May the better reader win.',
  'Clean reasoning. Thanks for writing it down.',
  'Watching this. Tell us when you get out.',
  'Would have waited for the close, but fair enough.',
];

/**
 * Takes the place of small talk in clan rooms, where the speakers are the crowd members of that
 * clan. Five lines alone would soon repeat, but with the 9 answers and 7 asides a clan has 21 to
 * draw from, so at least 7 are outside the last 14 once answers are possible.
 */
export const CLAN_TALK = [
  'Who is in for the weekend games?',
  'We gave some back yesterday. Smaller size today, please.',
  'Nice one, that moved us up the board.',
  'Post your closing trades here before you forget them.',
  'I can watch the late session tonight.',
];
