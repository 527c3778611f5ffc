import {
  createEmptyPredictionSmartSearchResponse,
  fetchPredictionSmartSearch,
  predictionSmartSearchKeys,
} from './searchClient';
import { anAnswer, aResult } from './searchRecords.fixture';

const send = jest.spyOn(globalThis, 'fetch');
afterAll(() => send.mockRestore());

const answerWith = (body: unknown, status = 200) =>
  send.mockResolvedValueOnce(
    new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }),
  );

test('a request is sent with what it leaves out, and without a token', async () => {
  answerWith(anAnswer());
  await fetchPredictionSmartSearch({ query: ' a/b% ', sort: null, limit: 0, includeCombos: 'yes' as never });
  const [address, { method, headers, body } = {}] = send.mock.calls[0] ?? [];
  expect([String(address), method]).toEqual([expect.stringMatching(/\/api\/predictions\/search$/), 'POST']);
  expect(Object.fromEntries(new Headers(headers))).toEqual({ 'content-type': 'application/json' });
  expect(JSON.parse(String(body))).toEqual({
    query: ' a/b% ',
    sort: 'relevance',
    limit: 0,
    offset: 0,
    includeCombos: false,
  });
  expect(createEmptyPredictionSmartSearchResponse({}).pagination).toEqual({
    total: 0,
    limit: 40,
    offset: 0,
    hasMore: false,
  });
});

test('pages have keys of their own, and one together', () => {
  const { search, infinite } = predictionSmartSearchKeys;
  const [first, second] = [0, 40].map((offset) => ({ query: 'a', offset }));
  if (!first || !second) throw new Error();
  expect(search(first)).not.toEqual(search(second));
  expect(infinite(first)).toEqual(infinite(second));
});

test.each([
  [{ error: ' Slow down. ' }, 429, ' Slow down. '],
  [{ error: '  ' }, 400, 'Failed to search prediction markets'],
  ['', 503, 'Failed to search prediction markets'],
])('the refusal %j with status %s says "%s"', async (body, status, message) => {
  answerWith(body, status);
  await expect(fetchPredictionSmartSearch({ query: 'a' })).rejects.toMatchObject({
    name: 'PredictionSmartSearchHttpError',
    message,
    status,
  });
});

test('what is damaged in an answer costs nothing else; a failure never reads as "nothing found"', async () => {
  answerWith({
    ...anAnswer(),
    facetCounts: { sports: [{ slug: 'nba', label: 'NBA', count: 2 }, { slug: 'nfl' }] },
    data: [
      { ...aResult(), imageUrl: 7, quickOutcomes: [{ id: 'a', label: 'Yes', price: 'x' }, { id: 'b' }] },
      { ...aResult({ id: 'newer' }), action: { type: 'open_future', slug: 'x' } },
      { ...aResult({ id: 'half' }), action: { type: 'open_sports_game' } },
      { id: 'no title', type: 'market' },
      null,
    ],
  });
  const { data, facetCounts } = await fetchPredictionSmartSearch({ query: 'a' });
  expect(data).toMatchObject([
    { id: 'r1', quickOutcomes: [{ id: 'a', label: 'Yes' }] },
    { id: 'newer', action: { type: 'unknown' } },
    { id: 'half', action: { type: 'unknown' } },
  ]);
  expect(facetCounts.sports).toEqual([{ slug: 'nba', label: 'NBA', count: 2 }]);

  answerWith({ ...anAnswer({ data: [] }), success: false });
  await expect(fetchPredictionSmartSearch({ query: 'a' })).rejects.toThrow('did not succeed');
  answerWith({ ...anAnswer({ data: [] }), success: false, meta: { state: 'unavailable' } });
  expect((await fetchPredictionSmartSearch({ query: 'a' })).meta?.state).toBe('unavailable');
});

test('"No" keeps a token of its own, however the row names the pair', async () => {
  const pair = { tokenId: 'yes', noTokenId: 'no' };
  const combo = { comboPositionId: 'with yes', comboOppositePositionId: 'with no' };
  const outcomes = (labels: string[], tokens: object[]) =>
    aResult({
      quickOutcomes: labels.map((label, place) => ({ id: label, label, ...tokens[place] })) as never,
    });
  answerWith(
    anAnswer({
      data: [
        { ...outcomes(['Yes', 'No'], [pair, { tokenId: 'no', noTokenId: 'yes' }]), id: 'own' },
        {
          ...outcomes(
            ['No', 'Yes'],
            [
              { ...pair, ...combo },
              { ...pair, ...combo },
            ],
          ),
          id: 'shared',
        },
        { ...outcomes(['Boston', 'Miami'], [pair, pair]), id: 'teams' },
        { ...outcomes(['Yes', 'No'], [{ tokenId: 'yes' }, { tokenId: 'yes' }]), id: 'lacking' },
      ],
    }),
  );
  const { data } = await fetchPredictionSmartSearch({ query: 'a' });
  expect(data.map(({ quickOutcomes }) => quickOutcomes?.map(({ tokenId }) => tokenId))).toEqual([
    ['yes', 'no'],
    ['no', 'yes'],
    ['yes', 'no'],
    ['yes', undefined],
  ]);
  expect(data[1]?.quickOutcomes?.map(({ comboPositionId }) => comboPositionId)).toEqual([
    'with no',
    'with yes',
  ]);
});
