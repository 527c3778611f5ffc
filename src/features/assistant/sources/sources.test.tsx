import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import * as analytics from '@/core/analytics/track';
import { citations } from '../cards/artifacts.fixture';
import { AskNuvraSourcesSheet } from './AskNuvraSourcesSheet';

afterEach(() => jest.restoreAllMocks());

const sheet = (shown = citations) => <AskNuvraSourcesSheet open citations={shown} onClose={jest.fn()} />;

async function findRow(title: string): Promise<HTMLElement> {
  const rows = await screen.findAllByTestId('assistant.sources.row');
  const row = rows.find(({ textContent }) => textContent?.includes(title));
  if (!row) throw new Error(`There is no source "${title}"`);
  return row;
}

test('only sources with a safe page open, and each that did is counted', async () => {
  const events = jest.spyOn(analytics, 'track');
  const opened = () =>
    events.mock.calls.flatMap(([event, facts]) => (event === 'ask_nuvra_citation_opened' ? [facts] : []));
  await renderApp(sheet(), { user: 'guest' });
  const open = jest.spyOn(window, 'open').mockReturnValue({} as Window);
  const alert = jest.spyOn(window, 'alert').mockReturnValue();

  const live = await findRow('Live order book');
  expect(live).toHaveTextContent(/Nuvra live data(?! ·)/);
  expect(live).toHaveAttribute('aria-disabled', 'true');
  const inside = await findRow('A page inside');
  expect(inside).toHaveAttribute('aria-label', 'Source: A page inside. Link unavailable.');
  for (const closed of [live, inside]) fireEvent.click(closed);
  expect(open).not.toHaveBeenCalled();

  const rules = await findRow('What decides');
  expect(rules).toHaveTextContent('Resolution source · results.example');
  expect(rules).toHaveAttribute('role', 'link');
  fireEvent.click(rules);
  await waitFor(() => expect(open).toHaveBeenCalledWith('https://results.example/weather', '_blank'));
  await waitFor(() =>
    expect(opened()).toEqual([{ feature: 'ask_nuvra', citation_kind: 'resolution_source' }]),
  );

  open.mockReturnValue(null);
  fireEvent.click(rules);
  await waitFor(() => expect(alert).toHaveBeenCalledWith(expect.stringMatching(/^Unable to open source/)));
  expect(opened()).toHaveLength(1);
});

test('an answer without sources says so', async () => {
  await renderApp(sheet([]), { user: 'guest' });
  expect((await screen.findAllByTestId('assistant.sources.empty')).length).toBeGreaterThan(0);
});
