import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { reportingSettings } from '../settings';
import { leaveBreadcrumb, reportError } from './crashReporter';

let sandbox: ConnectedSandbox;
let reports: string[];

beforeEach(() => {
  reports = [];
  sandbox = connectSandbox();
  sandbox.app.post('/api/1/envelope/', async (c) => {
    reports.push(await c.req.text());
    return c.json({});
  });
});
afterEach(() => sandbox.disconnect());

const report = {
  error: new Error('GET https://api.example.com/orders?token=abc failed with Bearer 81f2c1'),
  level: 'warning' as const,
  tags: { handled: 'true', location: 'trade.buy' },
  fingerprint: ['{{ default }}', 'trade.buy'],
  contexts: { error_reporting: { suppressed_repeats: 2 } },
};

test('without an address for reports nothing is loaded or sent; with one they arrive without secrets', async () => {
  expect(reportError(report)).toBeUndefined();

  reportingSettings.crashReportsDsn = 'http://project@localhost:8787/1';
  leaveBreadcrumb({ category: 'checkout', message: 'opened https://pay.example.com/?ticket=8812' });
  const id = reportError(report);
  await waitUntil(() => reports.some((text) => text.includes('trade.buy')));

  const sent = JSON.parse(reports.find((text) => text.includes('trade.buy'))?.split('\n')[2] ?? '');
  expect(id).toMatch(/^[\da-f]{32}$/);
  expect(sent).toMatchObject({
    event_id: id,
    level: 'warning',
    fingerprint: report.fingerprint,
    tags: report.tags,
    contexts: report.contexts,
    exception: { values: [{ value: 'GET https://api.example.com/orders failed with [redacted]' }] },
  });
  expect(JSON.stringify(sent.breadcrumbs)).toContain('opened https://pay.example.com/');
  expect(reports.join()).not.toMatch(/token=abc|81f2c1|8812/);
}, 20_000);

async function waitUntil(isTrue: () => boolean) {
  for (let tries = 0; tries < 150 && !isTrue(); tries += 1) {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}
