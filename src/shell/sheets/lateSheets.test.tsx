import { expectConsole } from '@test/console';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useImperativeHandle } from 'react';
import { captureHandledError } from '@/core/analytics';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { late } from '@/ui/late';
import type { GlobalSheetEntry } from './defineSheet';
import { GLOBAL_SHEET_REGISTRY } from './registry';
import { SheetHostNext } from './SheetHostNext';

jest.mock('@/core/analytics/errors/handledErrors');
jest.mock('./registry', () => ({ GLOBAL_SHEET_REGISTRY: new Map(), isSheetDismissBlocked: () => false }));
jest.mock('@lodev09/react-native-true-sheet', () => ({ TrueSheet: (props: object) => mockSheet(props) }));

const nativeSheet: { current: (() => void) | null } = { current: null };
function useNativeSheet({ children, onDidPresent }: { children?: ReactNode; onDidPresent?: () => void }) {
  useImperativeHandle(nativeSheet, () => () => onDidPresent?.());
  return children;
}
const mockSheet = useNativeSheet;

const { CHAT, SIGN_OUT } = SHEET_IDS;
const present = jest.fn(async (_name: string) => nativeSheet.current?.());
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function register(id: typeof CHAT | typeof SIGN_OUT, importFile: () => Promise<{ Sheet: () => ReactNode }>) {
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
  register(CHAT, fetchedIn(100));
  await act(() => presentSheet(CHAT));
  await pass(99);
  expect(present).not.toHaveBeenCalled();
  await pass(1);
  await pass(20);
  expect(present).toHaveBeenCalledTimes(1);
  expect(screen.getByText('content')).toBeInTheDocument();
});

it('comes up with a loader when it is slow, and counts as presented only with its content', async () => {
  register(CHAT, fetchedIn(2000));
  const onSheetDidPresent = jest.fn();
  await act(() => presentSheet(CHAT, { onSheetDidPresent }));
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
  register(CHAT, fetchedIn(0));
  // The browser's sheet answers as if it had come, and tells nothing of it.
  present.mockResolvedValueOnce(undefined);
  await act(() => presentSheet(CHAT));
  await pass(50);
  expect(present).toHaveBeenCalledTimes(1);
  await pass(500);
  expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);
});

it('keeps the order of opening when the later sheet is fetched first', async () => {
  register(CHAT, fetchedIn(200));
  register(SIGN_OUT, fetchedIn(10));
  await act(() => Promise.all([presentSheet(CHAT), presentSheet(SIGN_OUT)]));
  for (let step = 0; step < 6; step += 1) await pass(50);
  expect(present.mock.calls.flat()).toEqual([CHAT, SIGN_OUT]);
});

it.each(['fetched', 'drawn'])('offers to try again or to close when it can’t be %s', async (failing) => {
  expectConsole(/broken/);
  let broken: string | undefined = failing;
  const fault = new Error('broken');
  const failIf = (step: string) => {
    if (broken === step) throw fault;
    return 'content';
  };
  register(CHAT, async () => {
    failIf('fetched');
    return { Sheet: () => failIf('drawn') };
  });
  const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })));

  await act(() => presentSheet(CHAT));
  expect(captureHandledError).toHaveBeenCalledWith(fault, {
    location: 'sheet.chat-sheet',
    deduplicate: true,
  });
  await press('Close');
  expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);

  await act(() => presentSheet(CHAT));
  broken = undefined;
  await press('Try again');
  expect(screen.getByText('content')).toBeInTheDocument();
});
