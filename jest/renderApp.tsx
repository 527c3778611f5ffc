import { act, cleanup, render, screen } from '@testing-library/react';
import { ExpoRoot, usePathname } from 'expo-router';
import { inMemoryContext } from 'expo-router/build/testing-library/context-stubs';
import { createContext, Fragment, type ReactNode, useContext, useEffect, useState } from 'react';
import { unlockNavigation } from '@/frame/navigationGuard';
import { rendered } from './renderAppHook';
import { joinTestApp, type TestApp, type TestAppOptions } from './testApp';

interface RenderAppOptions extends TestAppOptions {
  /** The address at which `ui` is the screen, query included. Default: "/". */
  path?: string;
  /** The route's file name, when it has parameters: "market/[slug]". */
  route?: string;
  /** True: `ui` is a tab, and stays below all that the test draws after it. */
  isTab?: boolean;
}

const Screen = createContext<ReactNode>(null);

let tab: Awaited<ReturnType<typeof draw>> | undefined;
let showOverTab: (over: ReactNode) => void;
let screensOverTab = 0;

function Tab({ children }: { children: ReactNode }) {
  const [over, setOver] = useState<ReactNode>(null);
  useEffect(() => {
    showOverTab = setOver;
  }, []);
  return (
    <>
      {children}
      {over}
    </>
  );
}

function leave(): void {
  cleanup();
  tab = undefined;
  // Two tests can follow each other as fast as the taps of a double tap.
  unlockNavigation();
}

/**
 * Draws `ui` as a screen of the real app: its providers, router, sheets and toasts. Every other address is an empty
 * screen, and `pathname()` tells where the app is. See `startTestApp` for the options.
 */
export async function renderApp(
  ui: ReactNode,
  { path = '/', route, isTab = false, ...options }: RenderAppOptions = {},
) {
  const app = await joinTestApp(options, leave);
  if (!tab) {
    const drawn = await draw(isTab ? <Tab>{ui}</Tab> : ui, { path, route, app });
    if (isTab) tab = drawn;
    return drawn;
  }
  screensOverTab += 1;
  await act(async () => showOverTab(<Fragment key={screensOverTab}>{ui}</Fragment>));
  return tab;
}

interface Place {
  path: string;
  route: string | undefined;
  app: TestApp;
}

async function draw(ui: ReactNode, { path, route, app }: Place) {
  // Loaded only now: the shell asks its first questions at once, and the sandbox must be there to answer.
  const { AppProviders } = require('@/shell/AppProviders') as typeof import('@/shell/AppProviders');
  const { OPEN_TO_STRANGERS } =
    require('@/shell/routes/frontDoor') as typeof import('@/shell/routes/frontDoor');
  const name = route ?? (new URL(path, location.origin).pathname.slice(1) || 'index');
  // These routes are not the app's, which has its own say about strangers.
  for (const own of [name, '[...elsewhere]']) (OPEN_TO_STRANGERS as Set<string>).add(own);
  let pathname = '';
  const routes = inMemoryContext({
    _layout: function Layout() {
      pathname = usePathname();
      return <AppProviders />;
    },
    '[...elsewhere]': () => null,
    [name]: function TestScreen() {
      return (
        <>
          {useContext(Screen)}
          <div data-testid="test.screen" hidden />
        </>
      );
    },
  });
  const tree = (shown: ReactNode) => (
    <Screen value={shown}>
      <ExpoRoot context={routes} location={path} />
    </Screen>
  );
  history.replaceState(null, '', path);
  const view = await act(async () => render(tree(ui)));
  await screen.findByTestId('test.screen');
  return rendered(app, {
    ...view,
    rerender: (next: ReactNode) => view.rerender(tree(next)),
    pathname: () => pathname,
  });
}
