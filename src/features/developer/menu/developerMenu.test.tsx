import { givePosition } from '@sandbox/testing/givePosition.ts';
import { type Arrangement, arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import type { RampWidgetSession } from '@/core/sdk/funding/rampRecords';
import { countResponseItems } from './countResponseItems';
import { DeveloperMenuScreen } from './DeveloperMenuScreen';
import { getMercuryoSandboxPreview } from './mercuryoPreview';
import { PolymarketPowerDebug } from './PolymarketPowerDebug';
import { loadUnifiedAccountRows } from './unifiedAccountRows';

const at = (id: string) => screen.getByTestId(`developer.${id}`);

test.each<[unknown, number | undefined]>([
  [[1, 2, 3], 3],
  [{ rebates: [1, 2] }, 2],
  [{ notifications: 'none', data: [1] }, 1],
  [{ data: [], keys: [1] }, 0],
  [{ percentages: { a: 1, b: 2 } }, 2],
  [{ percentages: [1, 2] }, undefined],
  ['three', undefined],
  [null, undefined],
])('the answer %j holds %s items', (answer, count) => {
  expect(countResponseItems(answer)).toBe(count);
});

test('a flag is overridden until all are reset, and nothing of a production build can drop a wallet', async () => {
  await renderApp(<DeveloperMenuScreen />);
  const flag = () => at('flag.seasonXp');
  await waitFor(() => expect(flag()).toHaveTextContent('Server: on'));
  expect(at('flags')).toHaveTextContent('Using server values');
  fireEvent.click(flag());
  expect(flag()).toHaveTextContent('Overridden (server: on)');
  expect(flag()).toHaveAttribute('aria-checked', 'false');
  fireEvent.click(flag());
  expect(flag()).toHaveTextContent('Overridden (server: on)');
  expect(flag()).toHaveAttribute('aria-checked', 'true');
  fireEvent.click(at('flag.askNuvra'));
  expect(at('flags')).toHaveTextContent('2 override(s) active');
  fireEvent.click(at('flags.reset'));
  expect(at('flags')).toHaveTextContent('Using server values');
  expect(screen.queryByTestId('developer.flags.reset')).toBeNull();

  expect(at('wallets')).toHaveTextContent('Disabled in production builds');
  expect(at('wallets')).not.toHaveTextContent('missing');
  for (const row of ['dropSolana', 'dropEvm']) {
    expect(at(`wallets.${row}`)).toHaveAttribute('aria-disabled', 'true');
  }
});

test("what was traded is counted in the venue's lists", async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  await renderApp(<PolymarketPowerDebug />);
  for (const list of ['Notifications', 'Current rebates', 'Relayer transactions']) {
    await waitFor(() => expect(at('power')).toHaveTextContent(`${list}1`));
  }
  expect(at('power')).toHaveTextContent('API keys0');
});

test('whoever is not signed in sees no row that does nothing', async () => {
  await renderApp(<DeveloperMenuScreen />, { user: 'signed-out' });
  expect(at('account')).toHaveTextContent('StatusNo wallet');
  expect(at('account.refresh')).toHaveAttribute('aria-disabled', 'true');
  expect(screen.queryByTestId('developer.power.refresh')).toBeNull();
  expect(screen.queryByTestId('developer.open.firstPrediction')).toBeNull();
  fireEvent.click(at('mercuryo'));
  expect(await screen.findByText('Sign in to preview Mercuryo sandbox')).toBeInTheDocument();
});

test("the exchange's figures add up as its mode says", async () => {
  const { sandbox, person } = await startTestApp();
  const read = async () =>
    Object.fromEntries((await loadUnifiedAccountRows(person.evm)).map(({ label, value }) => [label, value]));
  const arrange = (arrangement: Arrangement) => arrangeAccount(sandbox, person.evm, arrangement);
  arrange({ abstraction: 'disabled', perps: '1200', spot: '40.5', referrer: null, builderFee: 10 });
  expect(await read()).toEqual({
    userAbstraction: 'disabled',
    'perps accountValue': '$1,200.00',
    'perps marginUsed': '$0.00',
    'perps available': '$1,200.00',
    'spot USDC total': '$40.50',
    'spot USDC hold': '$0.00',
    'spot USDC available': '$40.50',
    'UI Available to Trade': '$1,200.00',
    'mode isUnified': 'no',
    'builder fee approved': 'yes (0.0100%)',
    referrer: '(none)',
  });
  arrange({ abstraction: 'portfolioMargin', referrer: 'NUVRA', builderFee: 0 });
  expect(await read()).toMatchObject({
    'UI Available to Trade': '$1,240.50',
    'mode isUnified': 'yes',
    'builder fee approved': 'NO',
    referrer: 'NUVRA',
  });
});

const INVALID = 'Mercuryo returned an invalid sandbox preview';
test.each<[string, Partial<RampWidgetSession>, string | undefined]>([
  ['the test page', {}, undefined],
  ['another host', { widgetUrl: 'http://elsewhere.localhost:8787/test-page' }, INVALID],
  ['a page without TLS', { widgetUrl: 'http://mercuryo.example:8787/test-page' }, INVALID],
  ['a page with a password', { widgetUrl: 'http://a:b@mercuryo.localhost:8787/test-page' }, INVALID],
  ['no address', { widgetUrl: 'test-page' }, INVALID],
  ['another provider', { provider: 'moonpay' }, INVALID],
  [
    'an unsafe return',
    { redirectUrl: 'http://elsewhere.example/ramp/mercuryo/return' },
    'Onramp checkout is temporarily unavailable',
  ],
])('a preview with %s', async (_, changes, problem) => {
  const session: RampWidgetSession = {
    provider: 'mercuryo',
    widgetUrl: 'http://mercuryo.localhost:8787/test-page',
    redirectUrl: 'http://localhost:8787/ramp/mercuryo/return',
    ...changes,
  };
  const createWidgetUrl = jest.fn(async () => session);
  const opening = getMercuryoSandboxPreview({ ramp: { createWidgetUrl } } as never);
  if (problem) await expect(opening).rejects.toThrow(problem);
  else await expect(opening).resolves.toMatchObject({ trustedRedirectUrl: session.redirectUrl });
});
