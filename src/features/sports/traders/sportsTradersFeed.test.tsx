import '@shopify/flash-list/jestSetup';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { SportsTradersFeed } from './SportsTradersFeed';

test('the page of a trader who was found here knows that it was opened from sports', async () => {
  await startTestApp({ user: 'guest' });
  const { pathname } = await renderApp(<SportsTradersFeed contentTopInset={0} onBack={jest.fn()} />);
  const [card] = await screen.findAllByTestId(/^sports\.traders\.0x/);
  if (card) fireEvent.click(card);
  await waitFor(() => expect(pathname()).toMatch(/^\/prediction\/trader\/0x/));
  expect(location.search).toBe('?from=sports');
});
