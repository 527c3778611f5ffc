import type {
  AssistantArtifact,
  AssistantCitation,
  AssistantComboPositionArtifact,
  AssistantOrderArtifact,
  AssistantPortfolioArtifact,
  AssistantPositionArtifact,
  AssistantSportsGameArtifact,
  AssistantUpDownRoundArtifact,
} from '@/core/predictions/assistant/assistantRecords';
import { actionDraft, comboLeg, marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import { SERVER_URL } from '@/core/sdk/environment';

/** Cards as the assistant sends them, with pictures of the app's own backend. */

const now = () => ({ observedAt: new Date().toISOString() });
export const picture = (name: string) => `${new URL(SERVER_URL).origin}/art/${name}.svg`;

const ignore = () => undefined;
/** For tests that only look at a card. */
export const ignoredPresses = {
  onAction: ignore,
  onDeposit: ignore,
  onOpenArtifact: ignore,
  onRefreshDraft: ignore,
  onStartTrade: ignore,
};

export const positionArtifact = (
  changes: Partial<AssistantPositionArtifact> = {},
): AssistantPositionArtifact => ({
  ...now(),
  id: 'position-1',
  kind: 'position',
  platform: 'polymarket',
  positionId: '0xc1:0',
  title: 'Will it rain tomorrow?',
  outcome: 'Yes',
  shares: 120,
  averagePrice: 0.48,
  currentPrice: 0.6,
  currentValue: 72,
  cashPnl: 14.4,
  redeemable: false,
  state: 'OPEN',
  imageUrl: picture('weather/rain'),
  ...changes,
});

export const comboPositionArtifact = (
  changes: Partial<AssistantComboPositionArtifact> = {},
): AssistantComboPositionArtifact => ({
  ...now(),
  id: 'combo-1',
  kind: 'combo_position',
  comboPositionId: '31',
  comboConditionId: '0xc9',
  title: 'Combo of 3 picks',
  shares: 40,
  currentValue: 6.8,
  cashPnl: -3.2,
  legs: [
    leg('21', 'Yes', 'Will it rain tomorrow?', 0.6, 'weather/rain'),
    leg('22', 'Over 2.5', 'Goals in the final', 0.52),
    leg('23', 'Lakers', 'Lakers vs. Celtics', null, 'basketball/final'),
  ],
  ...changes,
});

const leg = (
  legPositionId: string,
  outcome: string,
  marketTitle: string,
  currentPrice: number | null,
  art?: string,
) => ({
  legPositionId,
  conditionId: `0x${legPositionId}`,
  outcome,
  marketTitle,
  currentPrice,
  imageUrl: art && picture(art),
});

export const orderArtifact = (changes: Partial<AssistantOrderArtifact> = {}): AssistantOrderArtifact => ({
  ...now(),
  id: 'order-1',
  kind: 'order',
  platform: 'polymarket',
  orderId: '0x0d',
  title: 'Will it rain tomorrow?',
  outcome: 'No',
  side: 'Buy',
  status: 'Open',
  price: 0.33,
  matchedShares: 15,
  originalShares: 60,
  ...changes,
});

export const portfolioArtifact = (
  changes: Partial<AssistantPortfolioArtifact> = {},
): AssistantPortfolioArtifact => ({
  ...now(),
  id: 'portfolio',
  kind: 'portfolio',
  totalValue: 1578.8,
  openPnl: 11.2,
  availableCash: 1500,
  positions: [
    {
      id: '1',
      kind: 'position',
      title: 'Will it rain tomorrow?',
      outcome: 'Yes',
      shares: 120,
      currentValue: 72,
    },
    { id: '2', kind: 'combo_position', title: 'Combo of 3 picks', legsTotal: 3, currentValue: 6.8 },
  ],
  ...changes,
});

export const gameArtifact = (
  changes: Partial<AssistantSportsGameArtifact> = {},
): AssistantSportsGameArtifact => ({
  ...now(),
  id: 'game-1',
  kind: 'sports_game',
  gameId: '7',
  title: 'Los Angeles Lakers vs. Boston Celtics',
  league: 'NBA',
  period: 'Q3 5:32',
  status: 'Live',
  score: { home: 71, away: 68 },
  markets: [
    marketArtifact({
      id: 'market-7',
      title: 'Who wins?',
      outcomes: [
        { label: 'Lakers', price: 0.58, outcomeIndex: 0, outcomeTokenId: '71' },
        { label: 'Celtics', price: 0.42, outcomeIndex: 1, outcomeTokenId: '72' },
      ],
    }),
  ],
  ...changes,
});

export const roundArtifact = (
  changes: Partial<AssistantUpDownRoundArtifact> = {},
): AssistantUpDownRoundArtifact => ({
  ...now(),
  id: 'round-1',
  kind: 'up_down_round',
  slug: 'btc-updown-5m-1',
  asset: 'BTC',
  timeframe: '5m',
  lifecycle: 'Open',
  tradable: true,
  upPrice: 0.996,
  targetPrice: 67250.5,
  resolutionSource: 'https://data.chain.link/streams/btc-usd',
  ...changes,
});

export const comparisonArtifact = (marketIds: string[]): AssistantArtifact => ({
  ...now(),
  id: 'comparison-1',
  kind: 'comparison',
  title: 'Side by side',
  marketIds,
  rows: [
    { label: 'Its chance', values: ['60%', '12%'] },
    { label: 'Spread', values: [null, '1¢'] },
  ],
});

export const tradeDraft = (changes: Parameters<typeof actionDraft>[1] = {}) =>
  actionDraft(
    {
      platform: 'polymarket',
      unifiedMarketId: 'polymarket:1',
      conditionId: '0xc1',
      outcomeTokenId: '12',
      oppositeOutcomeTokenId: '11',
      eventTitle: 'Will it rain tomorrow?',
      imageUrl: picture('weather/rain'),
      side: 'BUY',
      outcomeSide: 'NO',
      amount: '5',
      sizeUnit: 'VALUE',
      orderStrategy: 'LIMIT',
      limitPrice: 0.335,
      indicativePrice: 0.4,
      acceptingOrders: true,
      readiness: 'ready',
    },
    { title: 'Buy No', ...changes },
  );

export const comboDraft = (changes: Parameters<typeof actionDraft>[1] = {}) =>
  actionDraft(
    {
      readiness: 'ready',
      amount: '10',
      comboLegs: [
        comboLeg({ imageUrl: picture('weather/rain') }),
        comboLeg({
          conditionId: '0xc2',
          outcomeLabel: 'Over 2.5',
          marketTitle: 'Goals in the final',
          eventTitle: 'Cup final',
        }),
      ],
    },
    { id: 'idea-1', action: 'review_combo', title: 'Two favourites', ...changes },
  );

export const citations: readonly AssistantCitation[] = [
  { ...now(), id: '1', kind: 'nuvra_live_data', title: 'Live order book' },
  {
    ...now(),
    id: '2',
    kind: 'resolution_source',
    title: 'What decides "Weather"',
    publisher: 'results.example',
    url: 'https://results.example/weather',
  },
  { ...now(), id: '3', kind: 'external_web', title: 'A page inside', url: 'http://192.168.0.1/' },
];
