import '@shopify/flash-list/jestSetup';
import { renderApp } from '@test/renderApp';
import { act, screen, waitFor } from '@testing-library/react';
import type { ReactElement } from 'react';
import { GuildArena } from '@/features/guilds/arena/GuildArena';
import { SportsTradersFeed } from '@/features/sports/traders/SportsTradersFeed';
import { TraderDiscovery } from '@/features/traders/discovery/TraderDiscovery';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { GlobalTabReselectProvider, useGlobalTabReselect } from '@/frame/tabs/tabReselect';

let press: ReturnType<typeof useGlobalTabReselect>;
function Bar() {
  press = useGlobalTabReselect();
  return null;
}

test.each<[GlobalDestination, string, () => ReactElement]>([
  ['feed', 'guild.arena', () => <GuildArena />],
  ['feed', 'trader.list', () => <TraderDiscovery view="all" />],
  ['sports', 'trader.list', () => <SportsTradersFeed contentTopInset={0} onBack={jest.fn()} />],
])('another press on the %s tab leads %s back to its top', async (tab, testID, List) => {
  await renderApp(
    <GlobalTabReselectProvider>
      <Bar />
      <List />
    </GlobalTabReselectProvider>,
    { user: 'guest' },
  );
  const scroll = jest.fn();
  screen.getByTestId(testID).scroll = scroll;
  act(() => press(tab));
  await waitFor(() => expect(scroll).toHaveBeenCalledWith(expect.objectContaining({ top: 0 })));
});
