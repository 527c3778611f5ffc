import { expectConsole } from '@test/console';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useImperativeHandle } from 'react';
import { captureHandledError } from '@/core/analytics';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { late } from '@/ui/late';
import { GLOBAL_SHEET_REGISTRY } from './registry';
import { SheetHostNext } from './SheetHostNext';
import type { GlobalSheetEntry } from './sheetTable';

jest.mock('@/core/analytics/errors/handledErrors');
jest.mock('./registry', () => ({ GLOBAL_SHEET_REGISTRY: new Map(), isSheetDismissBlocked: () => false }));
jest.mock('@lodev09/react-native-true-sheet', () => ({ TrueSheet: (props: object) => mockSheet(props) }));

const nativeSheet: { current: (() => void) | null } = { current: null };
function useNativeSheet({ children, onDidPresent }: { children?: ReactNode; onDidPresent?: () => void }) {
  useImperativeHandle(nativeSheet, () => () => onDidPresent?.());
  return children;
}
const mockSheet = useNativeSheet;

const { WALLETS_OVERVIEW, GAMIFICATION_TASKS } = SHEET_IDS;
const present = jest.fn(async (_name: string) => nativeSheet.current?.());
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function register(
  id: typeof WALLETS_OVERVIEW | typeof GAMIFICATION_TASKS,
  importFile: () => Promise<{ Sheet: () => ReactNode }>,
) {
  const entry = { content: late(importFile, 'Sheet'), title: () => id, sheetProps: {} };
  (GLOBAL_SHEET_REGISTRY as Map<string, GlobalSheetEntry>).set(id, entry);
}
const fetchedIn = (ms: number) => () => after(ms).then(() => ({ Sheet: () => 'content' }));

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  provideNativeSheets({ present, dismiss: async () => undefined });
  render(<SheetHostNext />);
});
afterEach(async () => {
  await act(dismissAllSheets);
  jest.useRealTimers();
});

it('comes up with its content when that is quick', async () => {
  register(WALLETS_OVERVIEW, fetchedIn(100));
  await act(() => presentSheet(WALLETS_OVERVIEW));
  await pass(99);
  expect(present).not.toHaveBeenCalled();
  await pass(1);
  await pass(20);
  expect(present).toHaveBeenCalledTimes(1);
  expect(screen.getByText('content')).toBeInTheDocument();
});

it('comes up with a loader when it is slow, and counts as presented only with its content', async () => {
  register(WALLETS_OVERVIEW, fetchedIn(2000));
  const onSheetDidPresent = jest.fn();
  await act(() => presentSheet(WALLETS_OVERVIEW, { onSheetDidPresent }));
  await pass(250);
  await pass(20);
  expect(present).toHaveBeenCalledTimes(1);
  expect(screen.getByTestId('sheet.loading')).toBeInTheDocument();
  expect(onSheetDidPresent).not.toHaveBeenCalled();
  await pass(2000);
  expect(screen.getByText('content')).toBeInTheDocument();
  expect(onSheetDidPresent).toHaveBeenCalledTimes(1);
});

it('counts as closed when it is sent away in the moment in which it comes', async () => {
  register(WALLETS_OVERVIEW, fetchedIn(0));
  // The browser's sheet answers as if it had come, and tells nothing of it.
  present.mockResolvedValueOnce(undefined);
  await act(() => presentSheet(WALLETS_OVERVIEW));
  await pass(50);
  expect(present).toHaveBeenCalledTimes(1);
  await pass(500);
  expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);
});

it('keeps the order of opening when the later sheet is fetched first', async () => {
  register(WALLETS_OVERVIEW, fetchedIn(200));
  register(GAMIFICATION_TASKS, fetchedIn(10));
  await act(() => Promise.all([presentSheet(WALLETS_OVERVIEW), presentSheet(GAMIFICATION_TASKS)]));
  for (let step = 0; step < 6; step += 1) await pass(50);
  expect(present.mock.calls.flat()).toEqual([WALLETS_OVERVIEW, GAMIFICATION_TASKS]);
});

it('stays away when it closes together with the sheet above it', async () => {
  register(WALLETS_OVERVIEW, fetchedIn(0));
  register(GAMIFICATION_TASKS, fetchedIn(0));
  for (const id of [WALLETS_OVERVIEW, GAMIFICATION_TASKS] as const) {
    await act(() => presentSheet(id));
    await pass(50);
  }
  const dismiss = (name: string) => after(name === GAMIFICATION_TASKS ? 200 : 220).then(() => undefined);
  provideNativeSheets({ present, dismiss });
  const closing = dismissAllSheets();
  await pass(210);
  expect(useSheetPayloadStore.getState().openSheets).toEqual(new Set([WALLETS_OVERVIEW]));
  await pass(50);
  await closing;
  expect(present).toHaveBeenCalledTimes(2);
});

it.each(['fetched', 'drawn'])('offers to try again or to close when it can’t be %s', async (failing) => {
  expectConsole(/broken/);
  let broken: string | undefined = failing;
  const fault = new Error('broken');
  const failIf = (step: string) => {
    if (broken === step) throw fault;
    return 'content';
  };
  register(WALLETS_OVERVIEW, async () => {
    failIf('fetched');
    return { Sheet: () => failIf('drawn') };
  });
  const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })));

  await act(() => presentSheet(WALLETS_OVERVIEW));
  expect(captureHandledError).toHaveBeenCalledWith(fault, {
    location: 'sheet.wallets-overview-sheet',
    deduplicate: true,
  });
  await press('Close');
  expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);

  await act(() => presentSheet(WALLETS_OVERVIEW));
  broken = undefined;
  await press('Try again');
  expect(screen.getByText('content')).toBeInTheDocument();
});
