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
import { build } from '@/platform/build';
import { reloadIntoUpdate } from '@/platform/updates';
import { lateScreen } from '../lateScreen';

jest.mock('@/core/analytics/errors/handledErrors');
jest.mock('../RootLayout', () => ({}));
jest.mock('@/platform/updates', () => ({
  ...jest.requireActual('@/platform/updates'),
  reloadIntoUpdate: jest.fn(),
}));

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

describe('a tab that was open during an update', () => {
  const script = (name: string) => `http://localhost:8081/_expo/static/js/web/${name}.js`;
  const missing = new Error(`Loading module ${script('Chat-1')} failed.\n(error: ${script('Chat-1')})`);
  const replaced = new Error(`Chunk ${script('Chat-1')} did not finish registering its modules.`);
  const page = (name: string) => async () => new Response(`<script src="${script(name)}" defer></script>`);
  const neverAnswers: typeof fetch = (_address, init) =>
    new Promise((_resolve, reject) => init?.signal?.addEventListener('abort', reject));

  beforeEach(() => jest.replaceProperty(build, 'codeId', script('index-old')));
  afterEach(() => {
    jest.restoreAllMocks();
    jest.useRealTimers();
  });

  test.each<[string, Error, typeof fetch, 'reloads' | 'tries again']>([
    ['misses a script', missing, page('index-new'), 'reloads'],
    ['got the page in place of a script', replaced, page('index-new'), 'reloads'],
    ['has another fault', fault, page('index-new'), 'tries again'],
    ['lost its connection only, with no update', missing, page('index-old'), 'tries again'],
    ['is offline', missing, async () => Promise.reject(new TypeError('Failed to fetch')), 'tries again'],
    ['waits for a host that never answers', missing, neverAnswers, 'tries again'],
  ])('and %s', async (_what, failure, answer, does) => {
    expectConsole(/broken|Loading module|Chunk/);
    jest.mocked(reloadIntoUpdate).mockClear();
    const importFile = jest.fn(async () => ({ Screen: () => '[screen]' }));
    importFile.mockRejectedValueOnce(failure);
    const { container } = await open(lateScreen(importFile, 'Screen'));
    jest.spyOn(globalThis, 'fetch').mockImplementation(answer);
    jest.useFakeTimers();
    fireEvent.click(screen.getByRole('button', { name: 'Try again' }));
    await act(() => jest.advanceTimersByTimeAsync(3000));
    const isReloaded = does === 'reloads';
    expect(reloadIntoUpdate).toHaveBeenCalledTimes(isReloaded ? 1 : 0);
    expect(container.textContent.includes('[screen]')).toBe(!isReloaded);
  });
});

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
