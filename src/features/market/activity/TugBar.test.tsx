import { render, screen } from '@testing-library/react';
import { TugBar } from './TugBar';

test.each([
  [0.005, 'Yes 1%', '99% No', ['left', 'right']],
  [1.4, 'Yes 100%', '0% No', ['left']],
  [-0.2, 'Yes 0%', '100% No', ['right']],
])('a share of %s reads %s and %s', (share, left, right, segments) => {
  render(<TugBar leftLabel="Yes" rightLabel="No" leftShare={share} testID="tug" />);
  expect(screen.getAllByTestId(/^tug\.(left|right)$/).map((end) => end.textContent)).toEqual([left, right]);
  expect(screen.getAllByTestId(/^tug\.bar\./).map(({ dataset }) => dataset.testid?.split('.')[2])).toEqual(
    segments,
  );
});

test('hidden percentages are still spoken, and without a share there is no bar', () => {
  const bar = (share: number) => (
    <TugBar leftLabel="Yes" rightLabel="No" leftShare={share} showPercent={false} />
  );
  const { container, rerender } = render(bar(0.25));
  expect(screen.getByLabelText('Yes 25%, No 75%').textContent).toBe('YesNo');
  rerender(bar(Number.NaN));
  expect(container.innerHTML).toBe('');
});
