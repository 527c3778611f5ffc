import { refuse, seenInfo } from '@sandbox/world/hyperliquid/traffic.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import type { Hip4OutcomeSpec } from './outcomeMeta';
import { useOutcomeMeta, useOutcomeTemplates } from './outcomeQueries';
import { getHip4PriceTouchInfo, resolveHip4OutcomeMetaTemplates } from './resolveTemplates';
import { parseHip4OutcomeTemplates, resolveTemplateDisplay } from './templates';

const UNAVAILABLE = 'Market details are temporarily unavailable.';
const TOUCH_FIELDS = 'perp:BTC|target:100000|time:20250315-1400|seconds:60|priceDescription:the mark';

const plain = { id: 'plain', role: 'question', name: '{x}', description: '', keywords: [['x', 'string']] };
const templates = parseHip4OutcomeTemplates([
  plain,
  { ...plain, id: 'runner', role: { questionOutcome: { parent: 'plain' } } },
  {
    id: 'priceTouch',
    role: { standaloneOutcome: { sideNames: ['Touches {target}', 'Misses'] } },
    name: '{perp} above {target}  by {time}',
    description: '{perp}, {unknown}',
    keywords: [
      ['perp', 'hlPerp'],
      ['target', 'uDecimal'],
      ['time', 'dateTime'],
    ],
  },
]);

/** One outcome, in a question of this name if there is one. */
function resolve(outcome: Partial<Hip4OutcomeSpec>, questionName?: string) {
  const sideSpecs = [{ name: 'template:Yes' }, { name: 'template:No' }];
  const question = { question: 9, description: 'x:Who wins?', namedOutcomes: [1], fallbackOutcome: 0 };
  const { outcomes, questions } = resolveHip4OutcomeMetaTemplates(
    {
      outcomes: [{ outcome: 1, name: 'template:runner', description: 'x:Ada', sideSpecs, ...outcome }],
      questions: questionName ? [{ ...question, name: questionName }] : [],
    },
    templates,
  );
  return { outcome: outcomes[0], question: questions[0] };
}

test('damaged templates are dropped, and a damaged part of a role alone', () => {
  const threeSides = { standaloneOutcome: { sideNames: ['a', 'b', 'c'] } };
  const kept = parseHip4OutcomeTemplates([
    null,
    { ...plain, keywords: [['x', 'number']] },
    { ...plain, keywords: [['x', 'string', 'extra']] },
    { ...plain, role: 'outcome' },
    { ...plain, role: threeSides },
    { ...plain, role: { ...threeSides, questionOutcome: { parent: 'p' } }, extra: 1 },
  ]);
  expect(kept).toEqual([{ ...plain, role: { questionOutcome: { parent: 'p' } } }]);
  expect(parseHip4OutcomeTemplates({})).toEqual([]);
});

test.each([
  ['dateTime', '20250305-0005', 'Mar 5 at 12:05 AM'],
  ['dateTime', '2025-03-15-1400', '2025-03-15-1400'],
  ['date', '20251231', 'Dec 31'],
  ['uInt', '12345678901234567890', '12,345,678,901,234,567,890'],
  ['uInt', '1,2345', '1,2345'],
  ['uDecimal', '1234.50000', '1,234.50000'],
  ['uDecimal', '1234.', '1234.'],
  ['string', " $& or $' ", "$& or $'"],
])('a %s of "%s" reads "%s"', (type, value, shown) => {
  const typed = parseHip4OutcomeTemplates([{ ...plain, keywords: [['x', type]] }]);
  expect(resolveTemplateDisplay({ name: 'template:plain', description: `x:${value}` }, typed)?.name).toBe(
    shown,
  );
});

test('an outcome gets its words and keeps what came', () => {
  const { outcome } = resolve({ name: 'template:priceTouch', description: TOUCH_FIELDS });
  expect(outcome).toMatchObject({
    name: 'BTC above 100,000 by Mar 15 at 2:00 PM',
    description: 'BTC, {unknown}',
    sideSpecs: [{ name: 'Touches 100,000' }, { name: 'Misses' }],
    template: { underlyingForIcon: 'BTC' },
    rawTemplate: { id: 'priceTouch', description: TOUCH_FIELDS, sideNames: ['template:Yes', 'template:No'] },
  });
  expect(getHip4PriceTouchInfo(outcome)).toEqual({
    underlying: 'BTC',
    targetPrice: '100000',
    expiry: '20250315-1400',
    twapSeconds: 60,
    priceDescription: 'the mark',
  });
  const fractional = resolve({ name: 'template:priceTouch', description: TOUCH_FIELDS.replace('60', '1.5') });
  expect(getHip4PriceTouchInfo(fractional.outcome)).toBeNull();
});

test.each([
  ['a missing field', { name: 'template:priceTouch', description: 'perp:BTC|target:1' }, undefined],
  ['an unknown template', { name: 'template:other' }, undefined],
  ['no template at all', { name: 'template:' }, undefined],
  ["a question's template", { name: 'template:plain' }, undefined],
  ['no question', {}, undefined],
  ['a question of another kind', {}, 'template:other'],
])('with %s an outcome gets a neutral name', (_, listed, questionName) => {
  const { outcome } = resolve(listed, questionName);
  expect(outcome).toMatchObject({
    name: 'Outcome 1',
    description: UNAVAILABLE,
    sideSpecs: [{ name: 'Yes' }, { name: 'No' }],
  });
  expect(outcome?.template).toBeUndefined();
});

test.each([
  ['template:plain', 'hyperliquid', 'Who wins?'],
  ['template:runner', 'hyperliquid', 'Question 9'],
  ['template:plain', undefined, 'template:plain'],
  ['In words', 'hyperliquid', 'In words'],
])('the question "%s" on venue %s reads "%s"', (name, venue, shown) => {
  expect(resolve({ venue }, name).question?.name).toBe(shown);
});

describe('the metadata query', () => {
  test('names templated outcomes when the templates come, without asking for the metadata again', async () => {
    const { sandbox } = await startTestApp({ user: 'guest' });
    const allow = refuse(sandbox, 'info', 'outcomeTemplates');
    const { result } = await renderAppHook(() => ({
      outcome: useOutcomeMeta().data?.outcomes.find(({ outcome }) => outcome === 303),
      templates: { ...useOutcomeTemplates() },
    }));
    await waitFor(() => expect(result.current.templates.isError).toBe(true), { timeout: 10_000 });
    expect(result.current.outcome?.name).toBe('Outcome 303');

    allow();
    await act(() => result.current.templates.refetch());
    await waitFor(() => expect(result.current.outcome?.template?.id).toBe('yesOrNo'));
    expect(`claim:${result.current.outcome?.name}`).toBe(result.current.outcome?.rawTemplate?.description);
    expect(seenInfo(sandbox, 'outcomeMeta')).toHaveLength(1);
  });

  test('gives none instead of an error', async () => {
    const { sandbox } = await startTestApp({ user: 'guest' });
    refuse(sandbox, 'info', 'outcomeMeta');
    const { result } = await renderAppHook(() => ({ ...useOutcomeMeta() }));
    await waitFor(() => expect(result.current).toMatchObject({ isSuccess: true, data: null }));
  });
});
