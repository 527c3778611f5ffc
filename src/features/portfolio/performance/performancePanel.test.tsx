import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { CalibrationCard } from './CalibrationCard';
import type { ClosedCall } from './closedCalls';
import { PerformancePanel, type PerformancePanelProps } from './PerformancePanel';
import { computePerformance } from './performanceSummary';

const at = (name: string) => screen.getByTestId(`portfolio.performance${name}`);

const highlight = {
  id: '1',
  icon: null,
  costBasisUsd: 10,
  title: 'Rain?',
  outcome: 'Yes',
  realizedPnlUsd: -7.5,
  avgEntryPrice: 0.4,
};
const calls: ClosedCall[] = [5, -2].map((pnl) => ({ id: `${pnl}`, title: '', pnl, cost: 10 }));

function Panel(props: Partial<PerformancePanelProps>) {
  const ignore = () => undefined;
  return (
    <PerformancePanel
      summary={computePerformance(calls)}
      isLoading={false}
      isError={false}
      onRetry={ignore}
      best={[]}
      worst={[highlight]}
      onOpenCall={ignore}
      isBalanceHidden={false}
      {...props}
    />
  );
}

test('the record shows only once it is whole', async () => {
  const onRetry = jest.fn();
  const { rerender } = await renderSettled(<Panel isLoading />);
  expect(at('.loading')).toBeVisible();
  rerender(<Panel isError onRetry={onRetry} />);
  fireEvent.click(screen.getByText('Try again'));
  expect(onRetry).toHaveBeenCalled();
  rerender(<Panel summary={computePerformance([])} />);
  expect(at('.empty')).toBeVisible();
  expect(screen.queryByTestId('portfolio.performance.share')).toBeNull();
  rerender(<Panel worst={[]} />);
  expect(at('.pnl')).toHaveTextContent('Realized P&L+$3.00');
  expect(at('.winRate')).toHaveTextContent('Win rate50%1 won · 1 lost');
  expect(at('.return')).toHaveTextContent('+15.0%');
});

test('a call that was sold in part at a gain, and then lost, is named once', async () => {
  const sold = { ...highlight, id: '2', realizedPnlUsd: 3 };
  const other = { ...highlight, id: '3', title: 'Snow?', realizedPnlUsd: 1 };
  await renderSettled(<Panel best={[sold, other]} />);
  expect(at('.best')).toHaveTextContent(/^Best calls.{0,2}Snow\?.*\+\$1\.00$/);
  expect(at('.worst')).toHaveTextContent(/^Worst calls.{0,2}Rain\?.*−\$4\.50$/);
});

test('hidden balances hide every dollar, but not from a screen reader', async () => {
  const onOpenCall = jest.fn();
  await renderSettled(<Panel isBalanceHidden onOpenCall={onOpenCall} />);
  expect(at('').textContent).not.toContain('$');
  expect(at('.call')).toHaveTextContent('Rain?Yes · entry 40¢••••');
  fireEvent.click(screen.getByLabelText('Rain?, −$7.50'));
  expect(onOpenCall).toHaveBeenCalledWith(highlight);
});

test('a bar reaches as far as calls made money, and a tick stands where the price put it', async () => {
  const bucket = { calls: 9, wins: 1 };
  await renderSettled(
    <CalibrationCard
      buckets={[
        { ...bucket, key: 'a', label: '<20¢', winRate: 0.005, implied: 0.3 },
        { ...bucket, key: 'b', label: '80¢+', winRate: 0, implied: 0 },
      ]}
    />,
  );
  const shown = ['a', 'b'].map((key) => {
    const row = at(`.calibration.${key}`);
    const [bar, tick] = row.children[1]?.children ?? [];
    return [row.textContent, bar?.getAttribute('style'), tick?.getAttribute('style')];
  });
  expect(shown).toEqual([
    ['<20¢1%', expect.stringContaining('width: 1%'), expect.stringContaining('left: 30%')],
    ['80¢+0%', expect.stringContaining('width: 0%'), expect.stringContaining('left: 0%')],
  ]);
  expect(screen.queryByTestId('portfolio.performance.insight')).toBeNull();
});
