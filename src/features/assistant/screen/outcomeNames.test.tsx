import { act, render } from '@testing-library/react';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import { setAppLanguage } from '@/ui/language';
import { AskNuvraArtifactCards } from '../cards/AskNuvraArtifactCards';
import {
  comboDraft,
  comboPositionArtifact,
  comparisonArtifact,
  ignoredPresses,
  orderArtifact,
  portfolioArtifact,
  positionArtifact,
  roundArtifact,
} from '../cards/artifacts.fixture';
import { arrangeTrade, shows } from '../trade/inlineTrade.fixture';
import { AskNuvraMessageRow } from './AskNuvraMessageRow';
import { AskNuvraEmptyState } from './start/AskNuvraEmptyState';
import { ContextAttachment } from './start/ContextAttachment';

beforeEach(() => setAppLanguage('fr'));
afterEach(() => act(() => setAppLanguage('en')));

const ignore = () => undefined;
const card = (artifact: AssistantArtifact) => (
  <AskNuvraArtifactCards artifacts={[artifact]} economicActionsEnabled {...ignoredPresses} />
);
const comboPosition = comboPositionArtifact();
const legs = comboPosition.legs.map((leg) => ({ ...leg, imageUrl: 'https://pictures.example/pick.png' }));
const comparison = { ...comparisonArtifact(['1']), rows: [{ label: 'Leads', values: ['Yes'] }] };

const about = (label: string): AssistantContextItem => ({
  kind: 'market',
  platform: 'polymarket',
  unifiedMarketId: '1',
  label,
});
const attachment = (label: string) => <ContextAttachment context={about(label)} onRemove={ignore} />;
const start = (label: string) => <AskNuvraEmptyState context={about(label)} onSuggestion={ignore} />;
const question = (label: string) => (
  <AskNuvraMessageRow
    message={{
      id: 'question',
      role: 'user',
      text: 'Pourquoi ?',
      createdAt: '',
      status: 'complete',
      private: false,
      artifacts: [],
      citations: [],
      turnContext: [about(label)],
    }}
    economicActionsEnabled
    showFollowUps={false}
    onOpenSources={ignore}
    onFollowUp={ignore}
    onRetry={ignore}
    {...ignoredPresses}
  />
);

test.each([
  ['a position', card(positionArtifact()), 'Oui · 120.00 parts'],
  ['a portfolio', card(portfolioArtifact()), 'Oui · 120.00 parts'],
  ['an order', card(orderArtifact()), 'Buy Non · Open'],
  ['a Combo', card({ ...comboPosition, legs }), 'OuiWill it rain tomorrow?'],
  ['a Combo idea', card(comboDraft()), 'Will it rain tomorrow?Oui'],
  ['a comparison', card(comparison as AssistantArtifact), 'LeadsOui'],
  ['a round', card(roundArtifact({ outcome: 'UP' })), 'IssueHausse'],
  ['what is attached', attachment('Rain? · Yes'), 'Rain? · Oui'],
  ['the screen before the first question', start('Rain? · No'), 'Rain? · Non'],
  ['a question about a position', question('Rain? · Yes'), 'Rain? · Oui'],
  ['a question about an open trade', question('NO — Rain?'), 'NON — Rain?'],
])('%s names its outcomes in the person’s language, also to those who listen', async (_, element, text) => {
  const { container } = await act(async () => render(element));
  expect(container).toHaveTextContent(text);
  expect(container.innerHTML).not.toMatch(/\b(Yes|No)\b/);
});

test('so does an open trade, from its first question to its review', async () => {
  const trade = await arrangeTrade();
  const { container } = await trade.open();
  await shows('prompt', 'Combien de Non voulez-vous acheter ?');
  expect(container).toHaveTextContent('Non · ');
  await trade.say('buy $5 now');
  await shows('summary', 'Acheter Non pour');
});
