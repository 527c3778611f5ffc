import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { useSocialThesisComposerStore } from '@/frame/routes/thesisSessions';
import { MarketThesisPrompt } from './MarketThesisPrompt';

const sessions = () => [...useSocialThesisComposerStore.getState().sessions.values()];
const press = () => fireEvent.click(screen.getByTestId('social.thesis.marketPrompt'));

test('opens the composer once the sheet around it is closed', async () => {
  let close = (): void => undefined;
  const closed = new Promise<void>((resolve) => {
    close = resolve;
  });
  const { pathname } = await renderApp(<MarketThesisPrompt slug="rain" onNavigate={() => closed} />);
  expect(screen.getByRole('button', { name: 'Share thesis on this market' })).toBeInTheDocument();
  press();
  expect(pathname()).toBe('/');
  close();
  await waitFor(() => expect(pathname()).toMatch(/^\/social\/thesis\/thesis-/));
  expect(sessions()).toMatchObject([{ source: { kind: 'market', slug: 'rain' } }]);
});

test('asks guests to sign in, and is not there without a market', async () => {
  const { rerender } = await renderApp(<MarketThesisPrompt conditionId="0xc" />, { user: 'guest' });
  press();
  expect((await screen.findAllByText(/Share your market thesis/)).length).toBeGreaterThan(0);
  expect(sessions()).toEqual([]);
  rerender(<MarketThesisPrompt accountId="mpc" />);
  expect(screen.queryByTestId('social.thesis.marketPrompt')).toBeNull();
});
