import { steerHabits } from '@sandbox/world/money/habits.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { setUpPlatform } from './platformSetup';

test('the venue hears late of a new wallet: its approvals are signed until it takes them', async () => {
  startFastClock();
  const { sandbox, person, result } = await renderAppHook(() => useNuvraSDK().sdk, { ready: false });
  steerHabits(sandbox, ['new-wallet-known-later']);
  if (!result.current) throw new Error('No SDK');
  await setUpPlatform('polymarket', result.current, person.evm, () => {});
  expect(venueAccountOf(sandbox, person.id).isApproved).toBe(true);
});
