import { act, render, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { AuthContext, type AuthContextValue } from '@/core/auth/AuthProvider';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { dismissAllSheets, finalizeSheetDismissal, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { registerAll } from '../start/registrations';
import { GLOBAL_SHEET_REGISTRY, isSheetDismissBlocked } from './registry';
import { closeOpenSheets, closeTopmostSheet, SheetHostNext } from './SheetHostNext';
import { defineSwipeConfirmSheet } from './sheetTable';

jest.mock('./AuthPromptSheet', () => ({ AuthPromptSheet: () => null }));
/** The phone asks the newest listener first. */
const mockListeners: (() => boolean)[] = [];
jest.mock('@/platform/backButton', () => ({
  subscribeToBackButton(listener: () => boolean) {
    mockListeners.unshift(listener);
    return () => mockListeners.splice(mockListeners.indexOf(listener), 1);
  },
}));

const { AUTH_PROMPT, SMART_NUMERIC_KEYBOARD, USERNAME_SHEET } = SHEET_IDS;
const open = () => [...useSheetPayloadStore.getState().openSheets];

beforeEach(() => provideNativeSheets({ present: async () => undefined, dismiss: async () => undefined }));
afterEach(() => dismissAllSheets());

it('closes one sheet per press of the back button, and leaves the press alone when none is open', async () => {
  expect(closeTopmostSheet()).toBe(false);
  await presentSheet(AUTH_PROMPT);
  await presentSheet(SMART_NUMERIC_KEYBOARD);
  expect(closeTopmostSheet()).toBe(true);
  await act(async () => undefined);
  expect(open()).toEqual([AUTH_PROMPT]);
});

it('opens what comes next although the phone never tells that a sheet is gone', async () => {
  provideNativeSheets({ present: async () => undefined, dismiss: () => new Promise(() => undefined) });
  await presentSheet(AUTH_PROMPT);
  jest.useFakeTimers();
  const openNext = jest.fn();
  void closeOpenSheets().then(openNext);
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(openNext).toHaveBeenCalled();
  finalizeSheetDismissal(AUTH_PROMPT);
});

it('hears the back button before the screens below, however late those began to listen', async () => {
  render(<SheetHostNext />);
  const leaveScreen = jest.fn(() => true);
  mockListeners.unshift(leaveScreen);
  await act(() => presentSheet(AUTH_PROMPT));
  await act(async () => void mockListeners.some((listener) => listener()));
  expect(open()).toEqual([]);
  expect(leaveScreen).not.toHaveBeenCalled();
  mockListeners.some((listener) => listener());
  expect(leaveScreen).toHaveBeenCalledTimes(1);
});

it('holds back the back button for a name that is still owed', async () => {
  await presentSheet(USERNAME_SHEET);
  useSheetPayloadStore.getState().setPayload(USERNAME_SHEET, { required: true });
  expect(closeTopmostSheet()).toBe(true);
  await act(async () => undefined);
  expect(open()).toEqual([USERNAME_SHEET]);
  expect(isSheetDismissBlocked(USERNAME_SHEET, { required: 'true' })).toBe(false);
  expect(isSheetDismissBlocked(USERNAME_SHEET, null)).toBe(false);
  expect(isSheetDismissBlocked(AUTH_PROMPT, { required: true })).toBe(false);
});

it('asks a guest to sign in, in the words of the screen', () => {
  registerAll();
  const guest = { isAuthenticated: false, isGuestMode: true } as AuthContextValue;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthContext value={guest}>{children}</AuthContext>
  );
  const { result } = renderHook(() => useGuestGuard({ promptTitle: 'Join in' }), { wrapper });
  expect(result.current.requireAuth('Save markets')).toBe(false);
  expect(useSheetPayloadStore.getState().payloads.get(AUTH_PROMPT)).toEqual({
    actionContext: 'Save markets',
    title: 'Join in',
  });
});

it('holds a sheet still that has something to slide in it, unless it says otherwise', () => {
  const entry = GLOBAL_SHEET_REGISTRY.get(AUTH_PROMPT);
  if (!entry) throw new Error('no entry');
  expect(defineSwipeConfirmSheet({ ...entry, sheetProps: { detents: [0.5] } }).sheetProps).toEqual({
    detents: [0.5],
    draggable: false,
    insetAdjustment: 'automatic',
  });
  expect(defineSwipeConfirmSheet({ ...entry, sheetProps: { draggable: true } }).sheetProps.draggable).toBe(
    true,
  );
});
