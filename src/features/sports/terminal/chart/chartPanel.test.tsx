import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { parse } from 'valibot';
import { HubGame } from '@/core/sports/hubGame';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { useGameTerminalStore } from '../terminalStore';
import { PriceChartPanel } from './PriceChartPanel';

test('a soccer game’s chart shows each result’s chance and what was traded, until it is folded away', async () => {
  await startTestApp({ user: 'guest' });
  const { games } = await (await fetch('http://localhost/api/sports/upcoming')).json();
  const { gameId } = games.find(({ league }: HubGame) => league === 'epl');
  const game = parse(HubGame, await (await fetch(`http://localhost/api/sports/games/${gameId}`)).json());
  const [home] = game.marketsByType.moneyline ?? [];
  const tokenId = String(home?.clobTokenIds[0]);
  useSportsMarketPriceStore.getState().batchUpdateMidpoints({ [tokenId]: 0.875 });

  const onChange = jest.fn();
  await renderApp(<PriceChartPanel game={game} chartInterval="1w" onCurrentProbabilitiesChange={onChange} />);
  const chances = screen.getAllByTestId('sports.chart.chance').map((one) => one.getAttribute('aria-label'));
  expect(chances).toEqual([
    `${game.homeTeam.name} 88 percent`,
    expect.stringMatching(/^Draw \d+ percent$/),
    expect.stringMatching(`^${game.awayTeam.name} \\d+ percent$`),
  ]);
  expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ homePrice: 0.875 }));
  expect(await screen.findByTestId('sports.chart.trades')).toHaveTextContent(/^\+ \$\d/);

  const week = screen.getByRole('radio', { name: '1W' });
  await waitFor(() => expect(week).toBeChecked());
  fireEvent.click(screen.getByRole('radio', { name: '1M' }));
  expect(screen.getByRole('radio', { name: '1M' })).toBeChecked();
  expect(useGameTerminalStore.getState().chartInterval).toBe('1m');

  act(() => void fireEvent.click(screen.getByRole('button', { name: 'Hide chart' })));
  expect(screen.queryByTestId('sports.chart.lines')).toBeNull();
  expect(screen.getByRole('button', { name: 'Show chart' })).toBeVisible();
});
