import { givePositions } from '@sandbox/testing/givePosition.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { getReadState } from '@/core/query/readState';
import { useHeldRows } from './useHeldRows';
import { useHoldings } from './useHoldings';
import { usePortfolioScope } from './usePortfolioScope';

/** The screen is drawn again with every coin's price. With a thousand positions, all of it would be worked out each time. */
test('what is held stays the very same until it changes, however often the screen is drawn', async () => {
  const { sandbox, person } = await startTestApp();
  givePositions(sandbox, person.id, 3);
  const now = sandbox.now();
  const { result, rerender } = await renderAppHook(() => {
    const holdings = useHoldings(usePortfolioScope('all'), true, 'positions');
    return { holdings, rows: useHeldRows(holdings, true, now).rows };
  });
  await waitFor(() => {
    const { reads, orderReads, positions } = result.current.holdings;
    expect(getReadState([...reads, ...orderReads])).toBe('complete');
    expect(positions).toHaveLength(3);
  });
  const { holdings, rows } = result.current;
  rerender();
  expect(result.current.holdings).not.toBe(holdings);
  expect(result.current.holdings.positions).toBe(holdings.positions);
  expect(result.current.holdings.links).toBe(holdings.links);
  expect(result.current.rows).toBe(rows);
});
