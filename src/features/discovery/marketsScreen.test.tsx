import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, screen } from '@testing-library/react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { queryClient } from '@/core/query';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { PredictionMarketFeedProps } from './feed/PredictionMarketFeed';
import { MarketsScreen } from './MarketsScreen';

const mockScreen = { isFocused: true };
const mockRouter = { push: jest.fn() };
jest.mock('expo-router', () => ({ useIsFocused: () => mockScreen.isFocused, useRouter: () => mockRouter }));
jest.mock('expo-router/react-navigation', () => ({ HeaderHeightContext: require('react').createContext(0) }));
jest.mock('@/core/auth/AuthProvider', () => ({ useAuth: () => ({ isAuthenticated: false, user: null }) }));
jest.mock('./feed/PredictionMarketFeed', () => ({
  PredictionMarketFeed: ({ category, isActive }: PredictionMarketFeedProps) =>
    `${category.id} ${isActive ? 'lives' : 'rests'}.`,
}));

it('keeps only the chosen feed live, and none while another screen is shown', async () => {
  const tree = () => (
    <SafeAreaInsetsContext value={{ top: 24, right: 0, bottom: 24, left: 0 }}>
      <QueryClientProvider client={queryClient}>
        <MarketsScreen />
      </QueryClientProvider>
    </SafeAreaInsetsContext>
  );
  const { rerender } = await renderSettled(tree());
  const feeds = () =>
    screen.getAllByTestId(/^prediction\.explore\.page/).map(({ textContent }) => textContent);
  expect(feeds()).toEqual(['trending lives.']);
  fireEvent.click(screen.getByText('Ending'));
  expect(feeds()).toEqual(['trending rests.', 'expiring-today lives.']);
  mockScreen.isFocused = false;
  rerender(tree());
  expect(feeds()).toEqual(['trending rests.', 'expiring-today rests.']);

  // A double tap opens one account screen.
  const account = screen.getByRole('button', { name: 'Account' });
  fireEvent.click(account);
  fireEvent.click(account);
  expect(mockRouter.push.mock.calls).toEqual([['/account']]);
});
