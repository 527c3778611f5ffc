import { startTestApp } from '@test/testApp';
import { whyNeverPaid } from './whyNeverPaid';

const HOUR_MS = 60 * 60_000;

test('without Relay, a payment that its chain may have forgotten is not called unpaid', async () => {
  await startTestApp();
  const ask = (hoursAgo: number) =>
    whyNeverPaid({
      originChainId: 8453,
      txHashes: [`0x${'1'.repeat(64)}`],
      startedAt: Date.now() - hoursAgo * HOUR_MS,
    });
  expect(await Promise.all([ask(1), ask(1440)])).toEqual([
    'The payment never went out. Your money has not left.',
    undefined,
  ]);
});
