import { givePosition } from '@sandbox/testing/givePosition.ts';
import { startRound } from '@sandbox/testing/startRound.ts';
import { setShareOfGaps } from '@sandbox/world/gaps.ts';
import { endRound, roundRecord } from '@sandbox/world/markets/roundRecords.ts';
import { startAppTime } from '@test/appTime';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { isAnswering, watchRequests } from '@test/watchedRequests';
import { act, waitFor } from '@testing-library/react';
import { readUpOrDownMarket } from '@/core/rounds/round';
import { generateRedemptionKey, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { useRoundPositions } from './useRoundPositions';

// A position counts only with what its shares have cost.
setShareOfGaps(0);

test.each([
  ['held nothing', undefined, 'seldom'],
  ['lost', 1, 'seldom'],
  ['can collect', 0, 'seldom'],
  ['is collecting', 0, 'often'],
] as const)('after a round, what is held of it is read for somebody who %s', async (what, held, expected) => {
  startAppTime(isAnswering);
  const app = await startTestApp();
  const { sandbox, person } = app;
  const round = startRound(sandbox);
  if (held !== undefined) givePosition(sandbox, person.id, { market: round.market, outcome: held });
  endRound(sandbox, round, 'UP');
  const market = readUpOrDownMarket(roundRecord(sandbox, round, 'http://localhost')) ?? { slug: '' };
  watchRequests(app);
  const serve = jest.spyOn(sandbox, 'fetch');
  const { result, unmount } = await renderAppHook(() => useRoundPositions(market, true));
  await waitFor(() => expect(result.current.areKnown).toBe(true));
  expect(result.current.positions).toHaveLength(held === undefined ? 0 : 1);
  const [{ conditionId, tokenId } = { conditionId: '', tokenId: '' }] = result.current.positions;
  if (what === 'is collecting') {
    const key = generateRedemptionKey(conditionId, tokenId);
    const payout = { kind: 'claim', eventTitle: '', amount: 20, idempotencyKey: 'a' };
    act(() => {
      usePolymarketTradingStore.getState().startRedemption({ key, conditionId, tokenId, ...payout });
    });
  }
  serve.mockClear();
  await act(() => new Promise((resolve) => setTimeout(resolve, 60_000)));
  const reads = serve.mock.calls.filter(([request]) =>
    /positions$/.test((request as Request).url.split('?')[0] ?? ''),
  );
  expect(reads.length > 5 ? 'often' : 'seldom').toBe(expected);
  unmount();
});
