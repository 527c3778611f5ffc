import { useQuery } from '@tanstack/react-query';
import { expectConsole } from '@test/console';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { ExpoRoot, Slot } from 'expo-router';
import { inMemoryContext } from 'expo-router/build/testing-library/context-stubs';
import type { ComponentType } from 'react';
import * as v from 'valibot';
import * as rootLayout from '@/app/_layout';
import { captureHandledError } from '@/core/analytics';
import { queryClient } from '@/core/query';
import { marketExploreCache } from '@/core/sdk/caches/readCaches';
import { lateScreen } from '../lateScreen';

jest.mock('@/core/analytics/errors/handledErrors');
jest.mock('../RootLayout', () => ({}));

afterEach(() => {
  queryClient.clear();
  marketExploreCache.clear();
});

const fault = new Error('broken');
let broken: string | undefined;
function failIf(part: string): string {
  if (broken === part) throw fault;
  return `[${part}]`;
}

const layout = (name: string) => () => (
  <>
    {failIf(name)}
    <Slot />
  </>
);

/** The boundaries of the real root layout, around a screen in a nested layout. */
function open(Screen: ComponentType) {
  const routes = inMemoryContext({
    _layout: { ...rootLayout, default: layout('root') },
    '(tabs)/_layout': layout('tabs'),
    '(tabs)/index': () => <Screen />,
  });
  return act(async () => render(<ExpoRoot context={routes} location="/" />));
}

it.each([
  ['fetch', 'screen', '[root][tabs]This can’t be shown'],
  ['screen', 'screen', '[root][tabs]This can’t be shown'],
  ['tabs', 'app', 'This can’t be shown'],
  ['root', 'app', 'This can’t be shown'],
])(
  'a failing %s takes only the %s down, is reported, and can be tried again',
  async (part, location, left) => {
    expectConsole(/broken/);
    broken = part;
    const importFile = async () => {
      failIf('fetch');
      return { Screen: () => failIf('screen') };
    };
    const { container } = await open(lateScreen(importFile, 'Screen'));
    expect(screen.getByTestId(`${location}.failure`)).toBeInTheDocument();
    // Without the icon, which is a character too.
    expect(container.textContent.replace(/\p{Co}/gu, '').slice(0, left.length)).toBe(left);
    expect(captureHandledError).toHaveBeenLastCalledWith(fault, { location, deduplicate: true });

    broken = undefined;
    await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Try again' })));
    expect(container.textContent).toBe('[root][tabs][screen]');
  },
);

const queryKey = ['prediction', 'explore'] as const;
const useAnswer = () =>
  useQuery(
    {
      queryKey,
      queryFn: async () => 'sound',
      staleTime: Number.POSITIVE_INFINITY,
      ...marketExploreCache.initialData(queryKey, v.string()),
    },
    queryClient,
  ).data;
const Watcher = () => useAnswer() && null;
function Reader() {
  const answer = useAnswer();
  if (answer === 'damaged') throw fault;
  return failIf(String(answer));
}

test.each([false, true])(
  'a screen that a kept answer has taken down comes back with a new one (watched elsewhere: %s)',
  async (isWatched) => {
    expectConsole(/broken/);
    await marketExploreCache.fetch(queryKey, async () => 'damaged');
    const { unmount } = render(isWatched ? <Watcher /> : null);
    const { container } = await open(Reader);
    await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Try again' })));
    await waitFor(() => expect(container.textContent).toBe('[root][tabs][sound]'));
    unmount();
  },
);
