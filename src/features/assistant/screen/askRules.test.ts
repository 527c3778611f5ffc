import { act, renderHook } from '@testing-library/react';
import { comboDraft, tradeDraft } from '../cards/artifacts.fixture';
import type { AssistantMessage } from '../conversation/conversationState';
import { getReadyAskNuvraComboDraft } from '../followUps/comboDrafts';
import type { AssistantTradeSelection } from '../trade/tradeComposer';
import { buildPublicContext, readAskNuvraRouteParams, useAttachedContext } from './attachedContext';
import { buildRefreshPrompt, hasDraftExpired } from './draftRequests';
import {
  type AssistantInlineAction,
  answerInlineAction,
  contextsOfInlineAction,
  findStartingAnswer,
} from './inlineAction';

const market = { contextKind: 'market', platform: 'polymarket', unifiedMarketId: 'm1', label: 'Rain?' };

test.each([
  ['a market', { ...market, conditionId: '0x1', outcomeTokenId: '' }, { kind: 'market', conditionId: '0x1' }],
  ['the first of several values', { ...market, label: ['Rain?', 'Snow?'] }, { label: 'Rain?' }],
  ['a label, as far as one is read,', { ...market, label: 'x'.repeat(999) }, { label: 'x'.repeat(240) }],
  ['a market whose id is a speech', { ...market, unifiedMarketId: 'x'.repeat(257) }, undefined],
  ['what is left without a speech', { ...market, outcomeTokenId: 'x'.repeat(257) }, { kind: 'market' }],
  ['a market without its id', { ...market, unifiedMarketId: undefined }, undefined],
  ['a game', { contextKind: 'sports_game', gameId: 'g1', label: 'A vs B' }, { gameId: 'g1' }],
  ['a round without its asset', { contextKind: 'up_down_round', slug: 's', label: 'BTC' }, undefined],
  ['a position, which no link may name', { ...market, contextKind: 'position', positionId: 'p' }, undefined],
])('%s is attached if the route says enough', (_, params, attached) => {
  const found = buildPublicContext(readAskNuvraRouteParams(params));
  expect(found).toEqual(attached ? [expect.objectContaining(attached)] : []);
  expect(found[0] ?? {}).not.toHaveProperty('outcomeTokenId');
});

test('what was taken away stays away, until a link names something else', () => {
  const { result, rerender } = renderHook(
    (params: object) => useAttachedContext(readAskNuvraRouteParams({ ...market, ...params }), '7'),
    { initialProps: { contextNonce: '1' } },
  );
  act(() => result.current.detach());
  rerender({ contextNonce: '1' });
  expect(result.current.attached).toEqual([]);
  rerender({ contextNonce: '2' });
  expect(result.current.attached).toMatchObject([{ label: 'Rain?' }]);
});

const selection: AssistantTradeSelection = {
  title: 'Rain?',
  platform: 'polymarket',
  unifiedMarketId: 'm1',
  conditionId: '0x1',
  yesTokenId: '1',
  noTokenId: '2',
  initialSide: 'NO',
  acceptingOrders: true,
};
const source = { sourceId: 's', sourceMessageId: 'm' };

test('what is typed answers the open trade, or is a question about its side', () => {
  const trade: AssistantInlineAction = { ...source, kind: 'trade', selection };
  expect(answerInlineAction(trade, '$5')).toMatchObject({
    ...source,
    selection: { initialAmount: '5', initialUnit: 'value' },
  });
  expect(answerInlineAction(trade, 'Why is it so cheap?')).toBeNull();
  const { platform, unifiedMarketId, conditionId } = selection;
  expect(contextsOfInlineAction(trade)).toEqual([
    { kind: 'market', platform, unifiedMarketId, conditionId, outcomeTokenId: '2', label: 'NO — Rain?' },
  ]);
});

test('the newest finished answer starts purchases, whatever became of the questions after it', () => {
  const answer = (
    id: string,
    status: AssistantMessage['status'],
    role: AssistantMessage['role'] = 'assistant',
  ): AssistantMessage => ({
    id,
    role,
    status,
    text: '',
    createdAt: '',
    private: false,
    artifacts: [],
    citations: [],
  });
  const messages = [
    answer('old', 'complete'),
    answer('newest', 'complete'),
    answer('question', 'complete', 'user'),
    answer('stopped', 'cancelled'),
    answer('failed', 'failed'),
  ];
  expect(findStartingAnswer(messages)?.id).toBe('newest');
  expect(findStartingAnswer([answer('stopped', 'cancelled')])).toBeUndefined();
});

test('a bare amount is the stake of the open Combo, each under a number of its own', () => {
  const draft = getReadyAskNuvraComboDraft(comboDraft());
  if (!draft) throw new Error('The draft is not ready');
  const combo: AssistantInlineAction = { ...source, kind: 'combo', draft, contexts: [] };
  const first = answerInlineAction(combo, '25');
  expect(first).toMatchObject({ stakeRequest: { value: '25', revision: 1 } });
  expect(first && answerInlineAction(first, '$25')).toMatchObject({
    stakeRequest: { value: '25', revision: 2 },
  });
  expect(answerInlineAction(combo, 'Is 25 too much?')).toBeNull();
  expect(contextsOfInlineAction(combo)).toHaveLength(draft.payload.comboLegs.length);
});

test('a draft that is prepared anew keeps what was wanted', () => {
  const { payload } = tradeDraft();
  const trade = (changes: object) => buildRefreshPrompt(tradeDraft({ payload: { ...payload, ...changes } }));
  expect(trade({ readiness: 'unavailable', unavailableCode: undefined })).toMatch(
    /^This exact trade is unavailable \(live market unavailable\)\./,
  );
  const known = {
    readiness: 'ready',
    outcomeSide: 'NO',
    amount: '5',
    sizeUnit: 'VALUE',
    orderStrategy: 'MARKET',
  };
  expect(trade({ ...known, missingFields: [] })).toMatch(
    /complete a NO BUY for \$5, using Buy now\. Ask only for genuinely missing inputs: none\./,
  );
  const combo = comboDraft();
  expect(buildRefreshPrompt({ ...combo, payload: { ...combo.payload, amount: '10' } })).toMatch(
    /rebuild the review with a \$10 stake\. Preserve/,
  );
  expect(buildRefreshPrompt(tradeDraft({ action: 'review_claim', title: 'Claim Winnings' }))).toBe(
    'Refresh this exact claim winnings action using current Nuvra data.',
  );

  const at = (expiresAt: string) => hasDraftExpired(tradeDraft({ expiresAt }), 1000);
  expect([at('1970-01-01T00:00:01Z'), at('1970-01-01T00:00:01.001Z'), at('soon')]).toEqual([
    true,
    false,
    false,
  ]);
});
