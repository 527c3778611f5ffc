import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { useExploreSports } from './exploreSports';

test('category pages get the games that are on and the leagues, but no retired one', async () => {
  const { result, rerender, sandbox } = await renderAppHook(useExploreSports, {
    user: 'guest',
    initialProps: false,
  });
  expect(result.current).toEqual({ games: [], leagues: [] });
  const list = { method: 'POST', body: JSON.stringify({ oddity: 'retired-league' }) };
  await sandbox.fetch(new Request('http://localhost/sandbox/games/odd', list));
  rerender(true);
  const leagues = () => result.current.leagues.map(({ id }) => id);
  await waitFor(() => expect(leagues()).toContain('nba'));
  await waitFor(() => expect(result.current.games.length).toBeGreaterThan(0));
  const games = result.current.games.map(({ leagueSlug }) => leagueSlug);
  expect([...leagues(), ...games]).not.toContain('fifwc');
});
