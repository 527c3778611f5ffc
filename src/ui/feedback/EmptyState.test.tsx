import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { EmptyState } from './EmptyState';
import { ErrorBanner } from './ErrorBanner';

const onPress = jest.fn();
beforeEach(() => onPress.mockClear());

it.each([
  [{ variant: 'error', primaryAction: { onPress } }, ['Try Again']],
  [{ primaryAction: { onPress } }, ['Action']],
  [{ secondaryAction: { onPress } }, ['Learn More']],
  [
    { variant: 'noTokens', primaryAction: { label: 'Deposit', onPress }, secondaryAction: { onPress } },
    ['Deposit', 'Import Token'],
  ],
  [{ variant: 'search' }, []],
] as const)('%j has the buttons %j', async (props, labels) => {
  await renderSettled(<EmptyState {...props} />);
  expect(screen.queryAllByRole('button').map((button) => button.textContent)).toEqual(labels);
});

it('takes the preset’s texts where the caller has none, and names its actions after itself', async () => {
  await renderSettled(
    <EmptyState
      variant="noData"
      title="No chart yet"
      testID="portfolio.error"
      primaryAction={{ onPress }}
      secondaryAction={{ onPress }}
    />,
  );
  expect(screen.getByText('No chart yet')).toBeVisible();
  expect(screen.getByText('Data will appear here once available')).toBeVisible();
  fireEvent.click(screen.getByTestId('portfolio.error-primary-action'));
  fireEvent.click(screen.getByTestId('portfolio.error-secondary-action'));
  expect(onPress).toHaveBeenCalledTimes(2);
});

it('offers what a banner can do', async () => {
  await renderSettled(
    <ErrorBanner message="Prices are delayed" action={{ label: 'Reload', onPress }} onClose={onPress} />,
  );
  expect(screen.getByRole('alert')).toHaveTextContent('Prices are delayed');
  fireEvent.click(screen.getByRole('button', { name: 'Reload' }));
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(onPress).toHaveBeenCalledTimes(2);
});
