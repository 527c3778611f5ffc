import { fireEvent, screen, waitFor, within } from '@testing-library/react';
import type { ReactElement } from 'react';
import { queryClient } from '@/core/query';
import { inBackground } from './background';
import { startFastClock } from './clock';
import { setOnline } from './network';
import { renderApp } from './renderApp';
import type { TestApp } from './testApp';

type Text = string | RegExp;

export interface ListSample {
  /** The list, or the screen that holds it. */
  ui: (app: TestApp) => ReactElement;
  /** The requests that bring its rows. */
  reads: Text;
  /** A text that only a row has. */
  row: Text;
  /** Makes sure that there are rows, where the sandbox has none by itself. */
  fill?: (app: TestApp) => unknown;
  /** Leaves the list nothing to show. */
  empty: (app: TestApp) => unknown;
  /** What it says then. */
  nothing: Text;
  /** It has no news of its own, so it is read anew when somebody comes back to the app. */
  readsOnReturn?: true;
  /** As for `renderApp`. */
  options?: Parameters<typeof renderApp>[1];
}

/** An answer in place of the sandbox's own, for lists that are never empty there. */
export const answering =
  (path: Text, body: unknown) =>
  ({ sandbox }: TestApp) =>
    sandbox.faults.add({ kind: 'error', path, status: 200, body, times: Number.POSITIVE_INFINITY });

/** Has an address answer as it does now, but for these fields. */
export const answeringWith =
  (address: string, changes: object) =>
  async (app: TestApp): Promise<void> => {
    const body = await (await fetch(`http://localhost${address}`)).json();
    answering(address.split('?')[0] ?? address, { ...body, ...changes })(app);
  };

const LIST = 'sample.list';
const list = () => within(screen.getByTestId(LIST));
const retryButton = () => list().getAllByRole('button', { name: /^(try again|retry)$/i })[0] as HTMLElement;

async function draw({ ui, options }: ListSample, arrange: (app: TestApp) => unknown) {
  // Failed reads are tried again after seconds.
  const clock = startFastClock();
  const app = await renderApp(null, options);
  await arrange(app);
  app.rerender(
    <div data-testid={LIST} style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}>
      {ui(app)}
    </div>,
  );
  return { app, clock };
}

/** Each list without a network, with a service that fails, and with nothing in it: three different, true states. */
export function describeLists(samples: Readonly<Record<string, ListSample>>): void {
  describe.each(Object.entries(samples))('%s', (_, sample) => {
    const { reads, row, nothing } = sample;

    test('says that the phone is offline, and loads when it is not', async () => {
      await draw(sample, async (app) => {
        await sample.fill?.(app);
        setOnline(false);
      });
      await waitFor(() => expect(list().getAllByText(/You’re offline/)[0]).toBeVisible());
      expect(retryButton()).toBeVisible();
      expect(list().queryByText(nothing)).toBeNull();
      setOnline(true);
      await waitFor(() => expect(list().getAllByText(row)[0]).toBeVisible());
    });

    test('says that it did not load, and tries again when asked', async () => {
      const { app } = await draw(sample, async (app) => {
        await sample.fill?.(app);
        app.sandbox.faults.add({ kind: 'error', path: reads, status: 503, times: Number.POSITIVE_INFINITY });
      });
      await waitFor(() => expect(retryButton()).toBeVisible());
      expect(list().queryByText(nothing)).toBeNull();
      expect(list().queryByText(/You’re offline/)).toBeNull();
      app.sandbox.faults.clear();
      fireEvent.click(retryButton());
      await waitFor(() => expect(list().getAllByText(row)[0]).toBeVisible());
    });

    test('says that there is nothing', async () => {
      await draw(sample, sample.empty);
      await waitFor(() => expect(list().getAllByText(nothing)[0]).toBeVisible());
      expect(list().queryByRole('button', { name: /^(try again|retry)$/i })).toBeNull();
    });

    if (!sample.readsOnReturn) return;
    test('is read anew after an hour away', async () => {
      const { fill, empty } = sample;
      const [before, after] = fill ? [nothing, row] : [row, nothing];
      const { app, clock } = await draw(sample, (app) => fill && empty(app));
      await waitFor(() => expect(list().getAllByText(before)[0]).toBeVisible());
      await waitFor(() => expect(queryClient.isFetching()).toBe(0), { timeout: 10_000 });
      await inBackground(() => {
        clock.skip(3_600_000);
        app.sandbox.faults.clear();
        return (fill ?? empty)(app);
      });
      await waitFor(() => expect(list().getAllByText(after)[0]).toBeVisible(), { timeout: 10_000 });
    });
  });
}
