import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { usePredictionDiscoveryModeStore } from './explore/discoveryModeStore';
import type { PredictionMarketFeedProps } from './feed/PredictionMarketFeed';
import { MarketsSection } from './MarketsSection';

/** Feeds without their cards. The one on screen tells where a guest is. */
jest.mock('./feed/PredictionMarketFeed', () => {
  const { useEffect } = jest.requireActual<typeof import('react')>('react');
  function Feed({ category: { id }, isActive, onFirstLayout, offerPlace }: PredictionMarketFeedProps) {
    useEffect(() => onFirstLayout?.(), [onFirstLayout]);
    useEffect(
      () => (isActive ? offerPlace?.(() => ({ feed: id, row: '', past: 0 })) : undefined),
      [isActive, offerPlace, id],
    );
    return `${id} ${isActive ? 'lives' : 'rests'}.`;
  }
  return { PredictionMarketFeed: Feed };
});

const feeds = () =>
  screen.getAllByTestId(/^prediction\.explore\.page\./).map(({ textContent }) => textContent);

it('keeps only the chosen feed live, and none while another screen is shown', async () => {
  const app = await renderApp(<MarketsSection />, { user: 'guest' });
  await waitFor(() => expect(feeds()).toEqual(['trending lives.', 'expiring-today rests.', 'newest rests.']));
  act(() => usePredictionDiscoveryModeStore.getState().onSelect?.('expiring-today'));
  expect(feeds()).toEqual(['trending rests.', 'expiring-today lives.', 'newest rests.']);

  // A double tap opens one account screen.
  const account = screen.getByRole('button', { name: 'Account' });
  fireEvent.click(account);
  fireEvent.click(account);
  await waitFor(() => expect(app.pathname()).toBe('/account'));
  expect(feeds()).toEqual(['trending rests.', 'expiring-today rests.', 'newest rests.']);
  act(() => router.back());
  await waitFor(() => expect(app.pathname()).toBe('/'));
});

it('stays on the same feed when signing in puts For You before it', async () => {
  const app = await startTestApp({ user: 'guest' });
  await renderApp(<MarketsSection />);
  act(() => usePredictionDiscoveryModeStore.getState().onSelect?.('newest'));
  await act(() => app.signIn());
  await waitFor(() => expect(feeds()).toHaveLength(4));
  expect(usePredictionDiscoveryModeStore.getState()).toMatchObject({ activeSlug: 'newest' });
  expect(feeds()[3]).toBe('newest lives.');
});
