import { act, fireEvent, screen } from '@testing-library/react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { renderSettled } from '@/ui/controls/renderSettled';
import { RampAuthOtpSheet } from './RampAuthOtpSheet';
import type { RampAuthOtpPayload } from './rampAuthOtpPayload';

const { RAMP_AUTH_OTP } = SHEET_IDS;
const isOpen = () => useSheetPayloadStore.getState().openSheets.has(RAMP_AUTH_OTP);

beforeEach(() => provideNativeSheets({ present: async () => undefined, dismiss: async () => undefined }));
afterEach(() => dismissAllSheets());

async function open(payload: Partial<RampAuthOtpPayload> = {}) {
  await act(() =>
    presentSheet(RAMP_AUTH_OTP, { onVerify: async () => undefined, stateToken: 'a', ...payload }),
  );
  await renderSettled(
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <RampAuthOtpSheet />
    </SafeAreaProvider>,
  );
  return {
    type: (text: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value: text } }),
    confirm: () => act(async () => fireEvent.click(screen.getByRole('button', { name: 'Continue' }))),
  };
}

it('sends a code of at least four digits, keeps it after a refusal, and goes after a success', async () => {
  const onVerify = jest.fn(async (code: string) => {
    if (code !== '12345678') throw new Error('Wrong code');
  });
  const { type, confirm } = await open({ onVerify });
  expect(screen.getByText('Verify Ramp')).toBeTruthy();
  type('123');
  await confirm();
  expect(screen.getByText('Enter the verification code from your email')).toBeTruthy();
  expect(onVerify).not.toHaveBeenCalled();

  type('1234');
  expect(screen.queryByRole('alert')).toBeNull();
  await confirm();
  expect(screen.getByText('Wrong code')).toBeTruthy();
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('1234');
  expect(isOpen()).toBe(true);

  type('123456789');
  await confirm();
  expect(onVerify).toHaveBeenLastCalledWith('12345678');
  expect(isOpen()).toBe(false);
});

it('leaves the next code sheet alone when a code that was given up turns out right', async () => {
  let succeed = (): void => undefined;
  const onVerify = () =>
    new Promise<void>((resolve) => {
      succeed = resolve;
    });
  const onCancel = jest.fn();
  const { type, confirm } = await open({ onVerify, onCancel });
  type('1234');
  await confirm();
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Close' })));
  expect(onCancel).toHaveBeenCalledTimes(1);
  expect(isOpen()).toBe(false);

  await act(() => presentSheet(RAMP_AUTH_OTP, { onVerify, stateToken: 'b' }));
  await act(async () => succeed());
  expect(isOpen()).toBe(true);
});
