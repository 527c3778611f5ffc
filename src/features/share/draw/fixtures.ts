import type { PricePoint } from '@/core/markets/priceHistory';
import { createComboShareCard } from '../cards/comboCard';
import { createMarketSignalShareCard } from '../cards/marketSignalCard';
import { createPredictionPositionShareCard, type PositionShareInput } from '../cards/positionCard';
import { createPredictionRecordShareCard, type RecordShareInput } from '../cards/recordCard';
import type { ShareCardLeg, ShareCardModel, ShareCardRound, ShareCardSports } from '../cards/shareCard';
import { createSocialProfileShareCard } from '../cards/socialProfileCard';
import { createSocialTradeShareCard } from '../cards/socialTradeCard';
import { createPredictionTradeShareCard } from '../cards/tradeCard';

/** Cards to look at, one and more of each layout. Nothing of them is fetched. */
export interface ShareCardFixture {
  id: string;
  title: string;
  status: string;
  card: ShareCardModel;
}

const DAY = 86_400;
const NOW = Date.UTC(2026, 5, 5, 14) / 1000;

/** A price that wanders to where it is now. */
const createHistory = (from: number, to: number, days = 30): PricePoint[] =>
  Array.from({ length: days * 4 + 1 }, (_, index) => {
    const done = index / (days * 4);
    const wave = Math.sin(done * 17) * 0.04 + Math.sin(done * 41) * 0.02;
    return { t: NOW - (1 - done) * days * DAY, p: from + (to - from) * done ** 1.6 + wave * (1 - done) };
  });

const picture = (color: string, shape: string): string =>
  `data:image/svg+xml;utf8,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96"><rect width="96" height="96" fill="${color}"/><path d="${shape}" fill="#fff"/></svg>`,
  )}`;
const BITCOIN = picture('#F7931A', 'M34 22h22a13 13 0 0 1 7 24a14 14 0 0 1-6 28H34z');
const CUP = picture('#2757D6', 'M28 24h40v14a20 20 0 0 1-40 0zM44 58h8v8h12v8H32v-8h12z');
const PERSON = picture('#7C5CFF', 'M48 22a14 14 0 1 1 0 28a14 14 0 1 1 0-28M20 80a28 22 0 0 1 56 0z');

const position: PositionShareInput = {
  question: 'Will BTC close above $100,000 on Friday?',
  outcome: 'Yes',
  icon: BITCOIN,
  shares: 320,
  avgPrice: 0.37,
  invested: 118.4,
  value: 198.4,
  pnl: 80,
  pnlPercent: 67.57,
  slug: 'btc-100k-friday',
  tokenId: 'btc-100k-friday-yes',
};

const LONG_QUESTION =
  'Will the European Central Bank lower its main rate by more than $0.5 trillion worth of purchases before the end of the third quarter?';

function withHistory(card: ShareCardModel, history: PricePoint[]): ShareCardModel {
  return { ...card, event: card.event && { ...card.event, history } };
}

const round = (outcome?: 'Up' | 'Down'): ShareCardRound => {
  const startTimeMs = (NOW - 3600) * 1000;
  const points = createHistory(0, outcome === 'Down' ? -0.5 : 0.6, 10).map(({ p }, index, all) => ({
    t: startTimeMs + (index / (all.length - 1)) * 3_600_000,
    p: 104_210 + p * 900,
  }));
  return {
    startTimeMs,
    endTimeMs: startTimeMs + 3_600_000,
    targetPrice: 104_210,
    points,
    outcome,
    finalPrice: outcome && points.at(-1)?.p,
    sourceLabel: 'Chainlink',
  };
};

const roundPosition: PositionShareInput = {
  ...position,
  question: 'Bitcoin Up or Down - June 5, 10AM ET',
  outcome: 'Up',
  slug: 'bitcoin-up-or-down-june-5-10am-et',
};

function withRound(card: ShareCardModel, outcome?: 'Up' | 'Down'): ShareCardModel {
  return { ...card, upOrDown: card.upOrDown && { ...card.upOrDown, round: round(outcome) } };
}

const soccer: ShareCardSports = {
  gameId: 'ars-che',
  league: 'Premier League',
  gameTime: '2026-06-06T16:30:00Z',
  sportType: 'soccer',
  homeTeam: { id: 1, name: 'Arsenal', abbreviation: 'ARS', color: '#EF0107' },
  awayTeam: { id: 2, name: 'Wolverhampton Wanderers', abbreviation: 'WOL', color: '#FDB913' },
};
const football: ShareCardSports = {
  gameId: 'kc-sf',
  league: 'NFL',
  gameTime: '2026-09-13T20:25:00Z',
  sportType: 'american-football',
  homeTeam: { id: 3, name: 'Kansas City Chiefs', abbreviation: 'KC', color: '#E31837' },
  awayTeam: { id: 4, name: 'San Francisco 49ers', abbreviation: 'SF', color: '#AA0000' },
};

const LEGS: readonly ShareCardLeg[] = [
  { label: 'Arsenal', side: 'YES', eventLabel: 'Arsenal vs. Chelsea', price: '61¢', iconUrl: CUP },
  { label: 'Los Angeles Lakers', side: 'NO', eventLabel: 'Lakers vs. Celtics', price: '44¢' },
  { label: 'Total points 220.5', side: 'over', meta: 'Totals', price: '52¢' },
  {
    label: 'BTC',
    side: 'YES',
    eventLabel: 'What price will Bitcoin hit before the end of the year?',
    outcomeLabel: 'Bitcoin reaches $150,000 before New Year’s Eve',
    price: '18¢',
    iconUrl: BITCOIN,
  },
];
const slip = { title: 'Arsenal, Lakers and more', estimatedReturnLabel: 'To win' };

const record: RecordShareInput = {
  range: '30d',
  calls: 48,
  wins: 31,
  currentStreak: 4,
  realizedPnl: 1284.5,
  tape: Array.from({ length: 48 }, (_, index) => index > 43 || (index * 7) % 11 < 6),
  capturedAt: '2026-06-05T14:00:00.000Z',
  topCalls: [
    { title: 'Will Arsenal win the cup?', imageUrl: CUP, outcome: 'Yes', entryPrice: 0.24, returnPct: 316.7 },
    { title: position.question, imageUrl: BITCOIN, outcome: 'Yes', entryPrice: 0.37, returnPct: 170.3 },
    { title: LONG_QUESTION, outcome: 'No', entryPrice: 0.61, returnPct: 63.9 },
  ],
};

export const SHARE_CARD_FIXTURES: readonly ShareCardFixture[] = [
  {
    id: 'position',
    title: 'A position that gains',
    status: 'Open',
    card: withHistory(createPredictionPositionShareCard(position), createHistory(0.31, 0.62)),
  },
  {
    id: 'settledPosition',
    title: 'A lost position with a long question',
    status: 'Closed',
    card: withHistory(
      createPredictionPositionShareCard({
        ...position,
        question: LONG_QUESTION,
        icon: undefined,
        value: 0,
        pnl: -118.4,
        pnlPercent: -100,
        isResolved: true,
        isWin: false,
      }),
      createHistory(0.42, 0.02),
    ),
  },
  {
    id: 'trade',
    title: 'A sale without a chart',
    status: 'Sold',
    card: createPredictionTradeShareCard({
      title: 'Will it rain in Oslo on Midsummer Eve?',
      outcome: 'No',
      side: 'SELL',
      price: 0.63,
      size: 1500,
      timestampLabel: 'Jun 5, 4:20 PM',
    }),
  },
  {
    id: 'socialTrade',
    title: 'A call from the feed',
    status: 'Bought',
    card: withHistory(
      createSocialTradeShareCard({
        authorName: 'Ada Lund',
        authorHandle: 'ada',
        authorAvatarUrl: PERSON,
        marketTitle: position.question,
        imageUrl: BITCOIN,
        outcome: 'Yes',
        side: 'BUY',
        price: 0.48,
        currentPrice: 0.62,
        timestamp: NOW - 9 * DAY,
      }),
      createHistory(0.31, 0.62),
    ),
  },
  {
    id: 'socialSale',
    title: 'A sale from the feed',
    status: 'Sold',
    card: withHistory(
      createSocialTradeShareCard({
        authorName: 'Maximiliane von Hohenstein-Waldburg',
        authorHandle: 'maximiliane.von.hohenstein.waldburg',
        marketTitle: 'Who wins the final?',
        outcome: 'Wolverhampton Wanderers',
        side: 'SELL',
        price: 0.48,
        currentPrice: 0.62,
        timestamp: NOW - 9 * DAY,
      }),
      createHistory(0.31, 0.62, 1),
    ),
  },
  {
    id: 'round',
    title: 'A round that was called right',
    status: 'Won',
    card: withRound(createPredictionPositionShareCard({ ...roundPosition, isResolved: true }), 'Up'),
  },
  {
    id: 'liveRound',
    title: 'A running round',
    status: 'Live',
    card: withRound(createPredictionPositionShareCard(roundPosition)),
  },
  {
    id: 'missedRound',
    title: 'A round without its prices, that was missed',
    status: 'Lost',
    card: createPredictionPositionShareCard({
      ...roundPosition,
      icon: undefined,
      outcome: 'Down',
      value: 0,
      pnl: -118.4,
      pnlPercent: -100,
      isResolved: true,
      isWin: false,
    }),
  },
  {
    id: 'roundTrade',
    title: 'A trade in a round that went the other way',
    status: 'Bought',
    card: withRound(
      createPredictionTradeShareCard({
        title: roundPosition.question,
        outcome: 'Up',
        side: 'BUY',
        price: 0.52,
        size: 48.25,
        icon: BITCOIN,
      }),
      'Down',
    ),
  },
  {
    id: 'footballTrade',
    title: 'A trade on a game, with a long question',
    status: 'Sold',
    card: createPredictionTradeShareCard({
      title: 'Will the Kansas City Chiefs beat the San Francisco 49ers by more than 6.5 points?',
      outcome: 'San Francisco 49ers +6.5',
      side: 'SELL',
      price: 0.63,
      size: 1500,
      timestampLabel: 'Jun 5, 4:20 PM',
      sports: football,
    }),
  },
  {
    id: 'basketball',
    title: 'A game of a sport without a picture',
    status: 'Resolved',
    card: {
      ...createMarketSignalShareCard({
        question: 'Who scores the most points in the first half of game seven?',
        status: 'resolved',
        resolvedAt: '2026-06-04T12:00:00Z',
        sportsGameId: 'lal-bos',
        isMultiOutcome: true,
        outcomes: [
          { label: 'Los Angeles Lakers', probability: 0 },
          { label: 'Boston Celtics', probability: 1 },
          { label: 'Both the same', probability: 0 },
          { label: 'Not played', probability: 0 },
        ],
      }),
      sports: {
        gameId: 'lal-bos',
        league: 'NBA',
        gameTime: '2026-06-03T00:00:00Z',
        homeTeam: { id: 5, name: 'Los Angeles Lakers', abbreviation: 'LAL', color: '552583', logo: CUP },
        awayTeam: { id: 6, name: 'Boston Celtics', color: '#007A33' },
      },
    },
  },
  {
    id: 'sports',
    title: 'A position on a game',
    status: 'Open',
    card: createPredictionPositionShareCard({
      ...position,
      question: 'Arsenal vs. Wolverhampton Wanderers',
      outcome: 'Arsenal',
      icon: undefined,
      sports: soccer,
    }),
  },
  {
    id: 'stadium',
    title: 'A game with three outcomes',
    status: 'Live',
    card: {
      ...createMarketSignalShareCard({
        question: 'Arsenal vs. Wolverhampton Wanderers',
        category: soccer.league,
        sportsGameId: soccer.gameId,
        outcomes: [
          { label: 'Arsenal', probability: 0.58 },
          { label: 'Draw', probability: 0.24 },
          { label: 'Wolverhampton Wanderers', probability: 0.18 },
        ],
      }),
      sports: soccer,
    },
  },
  {
    id: 'footballStadium',
    title: 'A game with two outcomes',
    status: 'Live',
    card: {
      ...createMarketSignalShareCard({
        question: 'Kansas City Chiefs vs. San Francisco 49ers',
        category: football.league,
        sportsGameId: football.gameId,
        outcomes: [
          { label: 'Chiefs', probability: 0.54 },
          { label: '49ers', probability: 0.46 },
        ],
      }),
      sports: football,
    },
  },
  {
    id: 'market',
    title: 'A market, and the sender’s side',
    status: 'Live',
    card: withSignalHistory(
      createMarketSignalShareCard({
        slug: position.slug,
        question: position.question,
        imageUrl: BITCOIN,
        category: 'Crypto',
        closesAt: '2026-06-12T12:00:00Z',
        volume: 12_400_000,
        outcomes: [
          { label: 'Yes', probability: 0.62 },
          { label: 'No', probability: 0.38 },
        ],
        stance: { outcome: 'Yes', entryPrice: 0.37 },
      }),
    ),
  },
  {
    id: 'marketOfTeams',
    title: 'A market between two long names',
    status: 'Live',
    card: withSignalHistory(
      createMarketSignalShareCard({
        question: LONG_QUESTION,
        outcomes: [
          { label: 'San Francisco 49ers', probability: 0.62 },
          { label: 'Wolverhampton Wanderers', probability: 0.38 },
        ],
        stance: { outcome: 'Wolverhampton Wanderers', entryPrice: 0.41 },
      }),
    ),
  },
  {
    id: 'rankedMarket',
    title: 'A market with many outcomes',
    status: 'Live',
    card: withSignalHistory(
      createMarketSignalShareCard({
        question: 'Who wins the cup?',
        imageUrl: CUP,
        category: 'Sports',
        volume: 830_000,
        closesAt: '2026-07-19T12:00:00Z',
        outcomes: ['Spain', 'Bosnia and Herzegovina', 'Brazil', 'Japan', 'Norway', 'Egypt'].map(
          (label, index) => ({ label, probability: [0.36, 0.22, 0.14, 0.09, 0.05, 0.02][index] }),
        ),
      }),
    ),
  },
  {
    id: 'resolvedMarket',
    title: 'A decided market with many outcomes',
    status: 'Resolved',
    card: withSignalHistory(
      createMarketSignalShareCard({
        question: 'Which party wins the most seats in the next general election?',
        category: 'Politics',
        status: 'resolved',
        resolvedAt: '2026-06-04T12:00:00Z',
        volume: 830_000,
        isMultiOutcome: true,
        outcomes: [
          { label: 'The Liberal Democratic Alliance of the North', probability: 1 },
          { label: 'Greens', probability: 0 },
          { label: 'Labour', probability: 0 },
          { label: 'Centre', probability: 0 },
          { label: 'Others', probability: 0 },
        ],
      }),
    ),
  },
  {
    id: 'record',
    title: 'A record with a profit',
    status: '30 days',
    card: createPredictionRecordShareCard(record),
  },
  {
    id: 'shortRecord',
    title: 'A record of three calls',
    status: 'All time',
    card: createPredictionRecordShareCard({
      range: 'all',
      calls: 3,
      wins: 1,
      currentStreak: 0,
      realizedPnl: -12,
      tape: [false, true, false],
    }),
  },
  {
    id: 'combo',
    title: 'A combo of three',
    status: 'Slip',
    card: createComboShareCard({
      ...slip,
      legs: LEGS.slice(0, 3),
      stake: '$25.00',
      estimatedReturn: '$181.50',
      odds: '7.26×',
      payoffLabel: '$25.00 in, worth $31.20 now',
    }),
  },
  {
    id: 'longCombo',
    title: 'A combo of twelve',
    status: 'Slip',
    card: createComboShareCard({ ...slip, legs: [...LEGS, ...LEGS, ...LEGS], stake: '$5.00' }),
  },
  {
    id: 'profile',
    title: 'A trader',
    status: 'Public',
    card: createSocialProfileShareCard({
      displayName: 'Ada Lund',
      username: 'ada',
      avatarUrl: PERSON,
      publicTrades: 1234,
      followers: 2310,
      following: 87,
      tails: 456,
    }),
  },
];

function withSignalHistory(card: ShareCardModel): ShareCardModel {
  const { marketSignal } = card;
  return { ...card, marketSignal: marketSignal && { ...marketSignal, history: createHistory(0.31, 0.62) } };
}
