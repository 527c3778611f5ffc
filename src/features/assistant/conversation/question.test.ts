import { marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import { conversationMessage } from './conversationStore.fixture';
import { askQuestion } from './question';

const ask = (changes: Partial<Parameters<typeof askQuestion>[0]> = {}) =>
  askQuestion({ prompt: 'Why?', context: [], earlier: [], checkpoint: undefined, ...changes });

const portfolio = { kind: 'portfolio', label: 'Portfolio', private: true } as const;

test('the assistant gets what was sent before, as far back as it takes it, and nothing that was broken off', () => {
  const earlier = Array.from({ length: 30 }, (_, index) => conversationMessage({ text: `${index}` }));
  earlier.push(
    conversationMessage({ text: 'Half an', status: 'cancelled' }),
    conversationMessage({ text: 'Short', requestText: 'The whole request', private: true }),
  );
  const { history } = ask({ earlier }).turn;
  expect(history).toHaveLength(20);
  expect(history?.[0]?.text).toBe('11');
  expect(history?.at(-1)).toEqual({ role: 'user', text: 'The whole request', private: true });
});

test('a question keeps what it was about, and what was really sent', () => {
  const many = ask({
    context: Array.from({ length: 10 }, () => portfolio),
    prompt: 'Long request',
    shownText: ' Short ',
  });
  expect(many.turn).toMatchObject({ text: 'Long request', context: Array(8).fill(portfolio) });
  expect(many.question).toMatchObject({ text: 'Short', requestText: 'Long request', private: true });
  expect(many.question.turnContext).toEqual(many.turn.context);
  expect(ask().question).not.toHaveProperty('requestText');
  expect(ask().question).not.toHaveProperty('turnContext');

  const answer = conversationMessage({ role: 'assistant', artifacts: [marketArtifact()] });
  const earlier = [conversationMessage(), answer];
  expect(ask({ earlier, prompt: 'Is that likely?' }).turn.context).toEqual([
    expect.objectContaining({ kind: 'market', unifiedMarketId: 'polymarket:1' }),
  ]);
});
