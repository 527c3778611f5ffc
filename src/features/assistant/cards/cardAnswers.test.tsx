import { findCosts } from '@test/altered';
import * as v from 'valibot';
import {
  type AssistantArtifact,
  AssistantArtifactSchema,
} from '@/core/predictions/assistant/assistantRecords';
import { eventArtifact, marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import { AskNuvraArtifactCards } from './AskNuvraArtifactCards';
import {
  comboDraft,
  comboPositionArtifact,
  comparisonArtifact,
  gameArtifact,
  ignoredPresses,
  orderArtifact,
  portfolioArtifact,
  positionArtifact,
  roundArtifact,
  tradeDraft,
} from './artifacts.fixture';

const market = marketArtifact({ volume24h: 12_400, bestBid: 0.59, spread: 0.01, imageUrl: 'a.png' });

const CARD = ['id', 'kind', 'observedAt'];

test.each<[AssistantArtifact, needed: string[]]>([
  [market, ['platform', 'unifiedMarketId', 'title', 'status', 'conditionId']],
  [eventArtifact(), ['platform', 'unifiedEventId', 'title']],
  [gameArtifact(), ['gameId', 'title']],
  [roundArtifact(), ['slug', 'asset', 'timeframe', 'lifecycle', 'tradable']],
  [positionArtifact(), ['positionId', 'platform', 'title']],
  [comboPositionArtifact(), ['comboPositionId', 'comboConditionId', 'title']],
  [orderArtifact(), ['orderId', 'platform', 'title', 'side', 'status']],
  [portfolioArtifact(), []],
  [comparisonArtifact([market.unifiedMarketId, 'elsewhere']), ['title']],
  [tradeDraft(), ['action', 'title', 'expiresAt']],
  [comboDraft(), ['action', 'title', 'expiresAt']],
])('a card is drawn from what can be read of it %#', async (artifact, needed) => {
  const { all } = await findCosts(
    artifact,
    (sent) => v.parse(AssistantArtifactSchema, sent),
    (read) => <AskNuvraArtifactCards artifacts={[read]} economicActionsEnabled {...ignoredPresses} />,
  );
  // What stands inside of a draft, an outcome or a leg leads to an order.
  const own = all.filter((field) => !/[.[]/.test(field) && !Array.isArray(Reflect.get(artifact, field)));
  expect([...own].sort()).toEqual([...CARD, ...needed].sort());
});
