import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import type { PredictionMarketFeedProps } from './feed/PredictionMarketFeed';
import { MarketsScreen } from './MarketsScreen';

jest.mock('./feed/PredictionMarketFeed', () => ({
  PredictionMarketFeed: ({ category, isActive }: PredictionMarketFeedProps) =>
    `${category.id} ${isActive ? 'lives' : 'rests'}.`,
}));

it('keeps only the chosen feed live, and none while another screen is shown', async () => {
  const app = await renderApp(<MarketsScreen />, { user: 'guest' });
  const feeds = () =>
    screen.getAllByTestId(/^prediction\.explore\.page/).map(({ textContent }) => textContent);
  expect(feeds()).toEqual(['trending lives.']);
  fireEvent.click(screen.getByText('Ending'));
  expect(feeds()).toEqual(['trending rests.', 'expiring-today lives.']);

  // A double tap opens one account screen.
  const account = screen.getByRole('button', { name: 'Account' });
  fireEvent.click(account);
  fireEvent.click(account);
  await waitFor(() => expect(app.pathname()).toBe('/account'));
  expect(feeds()).toEqual(['trending rests.', 'expiring-today rests.']);
  act(() => router.back());
  await waitFor(() => expect(app.pathname()).toBe('/'));
});
