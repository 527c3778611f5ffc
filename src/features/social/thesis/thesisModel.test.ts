import { socialPost } from '@/features/posts/postSample.fixture';
import {
  buildPublishRequest,
  EMPTY_THESIS_DRAFT,
  isPostAsRequested,
  type ThesisSubject,
} from './thesisModel';

const market = { conditionId: '0xc', title: 'Rain?', slug: null, imageUrl: null };
const position = { positionRef: 'p', outcomeLabel: 'Yes', sizeUsd: 5 };
const ofMarket: ThesisSubject = { source: { kind: 'market', conditionId: '0xc' }, market, position };
const ofTrade: ThesisSubject = {
  source: { kind: 'executed_trade', contextId: 'x' },
  market,
  position,
  trade: { type: 'leaning_yes', outcomeLabel: 'Yes', entryPrice: 0.4 },
};

test('a request says only what its author has chosen', () => {
  expect(buildPublishRequest(ofMarket, EMPTY_THESIS_DRAFT, 'key')).toBeUndefined();
  expect(buildPublishRequest(ofTrade, { ...EMPTY_THESIS_DRAFT, thesisType: 'leaning_no' }, 'key')).toEqual({
    source: ofTrade.source,
    commentary: null,
    visibility: 'public',
    consent: true,
    idempotencyKey: 'key',
  });
  const draft = {
    thesisType: 'leaning_no',
    commentary: ' Dry ',
    isPrivate: true,
    hasPosition: true,
  } as const;
  expect(buildPublishRequest(ofMarket, draft, 'key')).toMatchObject({
    thesisType: 'leaning_no',
    commentary: 'Dry',
    visibility: 'private',
    positionRef: 'p',
  });
});

test.each([
  ['the same', {}, true],
  ['another note', { commentary: 'Wet' }, false],
  ['another side', { thesisType: 'leaning_yes' }, false],
  ['other readers', { visibility: 'private' }, false],
] as const)('a post with %s', (_, changes, isSame) => {
  const draft = { ...EMPTY_THESIS_DRAFT, thesisType: 'leaning_no', commentary: 'Dry' } as const;
  const request = buildPublishRequest(ofMarket, draft, 'key');
  const post = socialPost({
    thesisType: 'leaning_no',
    commentary: 'Dry',
    positionAttachment: null,
    ...changes,
  });
  expect(request && isPostAsRequested(post, request)).toBe(isSame);
});
