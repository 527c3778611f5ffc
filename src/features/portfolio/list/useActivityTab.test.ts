import { renderAppHook } from '@test/renderAppHook';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { useActivityTab } from './useActivityTab';

const entry = (id: string, timestamp: number) =>
  ({ id, timestamp, kind: 'trade', action: 'Bought', title: 'Rain' }) as HistoryEntry;
const history = (...entries: HistoryEntry[]) =>
  ({ entries, isPending: false, hasFailed: false }) as unknown as Parameters<typeof useActivityTab>[0];

test('a new trade waits until it can show without moving what is read', async () => {
  const before = history(entry('b', 2), entry('a', 1));
  const after = history(entry('c', 3), ...before.entries);
  const { result, rerender } = await renderAppHook(
    ({ isNew, accepting }: { isNew: boolean; accepting: boolean }) =>
      useActivityTab(isNew ? after : before, { selection: 'all', linked: null }, accepting),
    { initialProps: { isNew: false, accepting: false } },
  );
  const shown = () => result.current.rows.flatMap((row) => (row.type === 'entry' ? row.key : []));
  expect(shown()).toEqual(['b', 'a']);
  rerender({ isNew: true, accepting: false });
  expect(shown()).toEqual(['b', 'a']);
  rerender({ isNew: true, accepting: true });
  expect(shown()).toEqual(['c', 'b', 'a']);
  rerender({ isNew: true, accepting: false });
  expect(shown()).toEqual(['c', 'b', 'a']);
});
