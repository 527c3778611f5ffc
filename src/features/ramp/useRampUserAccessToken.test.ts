import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import type { RampAuthOtpPayload } from './auth/rampAuthOtpPayload';
import { useRampStore } from './catalog/rampStore';
import { useRampUserAccessToken } from './useRampUserAccessToken';

/** The code sheet's payload, once it is open. */
async function codeSheet(): Promise<RampAuthOtpPayload> {
  const read = () => useSheetPayloadStore.getState().payloads.get(SHEET_IDS.RAMP_AUTH_OTP);
  await waitFor(() => expect(read()).toBeDefined());
  return read() as RampAuthOtpPayload;
}

const codeIn = (told: readonly string[]) => /: (\d{6})$/.exec(told.at(-1) ?? '')?.[1] ?? '';

test('a provider that does not know the person yet sends a code, and is told once', async () => {
  const { sandbox, result } = await renderAppHook(useRampUserAccessToken);
  expect(await result.current('moonpay')).toBe('');
  const asked = result.current();
  const { onVerify, providerName } = await codeSheet();
  expect(providerName).toBe('Transak');
  await expect(onVerify('000000')).rejects.toThrow('This code is not right.');
  await act(() => onVerify(codeIn(sandbox.told)));
  const token = await asked;
  expect(token).toBeTruthy();
  const told = sandbox.told.length;
  expect([await result.current(), await result.current('moonpay')]).toEqual([token, '']);
  // The provider knows the person from now on, also when the app has forgotten the token.
  useRampStore.getState().reset();
  expect([await result.current(), sandbox.told.length]).toEqual([token, told]);
});

test('a sheet that is closed in any way ends the wait', async () => {
  const { result } = await renderAppHook(useRampUserAccessToken);
  for (const leave of [
    ({ onCancel }: RampAuthOtpPayload) => onCancel?.(),
    () => dismissSheet(SHEET_IDS.RAMP_AUTH_OTP),
  ]) {
    const asked = expect(result.current()).rejects.toThrow('Ramp verification was cancelled');
    await leave(await codeSheet());
    await asked;
    await dismissSheet(SHEET_IDS.RAMP_AUTH_OTP);
  }
});

test("one person's token is never kept for the next", async () => {
  const { sandbox, result, signOut, signIn } = await renderAppHook(useRampUserAccessToken);
  const asked = result.current().catch((error: Error) => error.name);
  const { onVerify } = await codeSheet();
  sandbox.faults.add({ kind: 'late', path: '/api/ramp/auth/verify-otp', delayMs: 200 });
  const verified = onVerify(codeIn(sandbox.told)).catch((error: Error) => error.name);
  await signOut();
  await signIn('grace@example.com');
  expect(await verified).toBe('OwnerChangedError');
  expect(useRampStore.getState().userAccessToken).toBeNull();
  await asked;
});
