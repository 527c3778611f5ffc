import { impact, notification, selection } from '@/platform/haptics';
import { haptics } from './haptics';

jest.mock('@/platform/haptics', () => ({ impact: jest.fn(), notification: jest.fn(), selection: jest.fn() }));

it('reaches the device only while the switch is on', () => {
  const all = () => {
    haptics.sheet();
    haptics.success();
    haptics.select();
  };
  const calls = () => [impact, notification, selection].map((call) => jest.mocked(call).mock.calls.length);
  haptics.setEnabled(false);
  all();
  expect([haptics.isEnabled(), calls()]).toEqual([false, [0, 0, 0]]);
  haptics.setEnabled(true);
  all();
  expect(calls()).toEqual([1, 1, 1]);
  expect(impact).toHaveBeenCalledWith('soft');
});
