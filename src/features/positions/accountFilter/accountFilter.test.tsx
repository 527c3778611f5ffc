import { allowConsole } from '@test/console';
import { linkAccounts } from '@test/linkedAccounts';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { provideConnectedAccountsScreen } from '@/core/trading/linked/linkedAccountRecovery';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { openAccountFilter } from './accountFilterSheet';
import { PortfolioAccountFilterSheet } from './PortfolioAccountFilterSheet';

const option = (key: string) => screen.getByTestId(`portfolio.account-filter.option.${key}`);
const isOpen = () => useSheetPayloadStore.getState().openSheets.has(SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER);

afterEach(() => provideConnectedAccountsScreen(undefined));

async function openFilter(cashBySelection: Record<string, number>) {
  const accounts = await linkAccounts(await startTestApp());
  const { userId = '', setSignerAvailability } = useLinkedPredictionAccountStore.getState();
  const [first, second] = accounts;
  setSignerAvailability(userId, { [first.accountId]: true, [second.accountId]: false });
  provideNativeSheets({ present: async () => undefined, dismiss: async () => undefined });
  const payload = { cashBySelection: { ...cashBySelection, [second.accountId]: 9 } };
  await openAccountFilter(payload);
  allowConsole(/not wrapped in act/);
  render(<PortfolioAccountFilterSheet {...payload} onClose={jest.fn()} />);
  return accounts;
}

test('each account has its cash, but for one that needs its key again or has not been read', async () => {
  const [first, second] = await openFilter({ all: 1234.5 });
  expect(option('all').textContent).toContain('$1,234.50 cash');
  expect(option('all').getAttribute('aria-checked')).toBe('true');
  // Positions in linked accounts are not among them.
  expect(option('all').textContent).toContain('Cash of all accounts, Nuvra positions');
  expect(option('mpc').textContent).not.toContain('cash');
  expect(option(second.accountId).getAttribute('aria-label')).toBe(
    'Polymarket account 2, Re-import to trade',
  );
  expect(option(second.accountId).textContent).not.toContain('cash');
  act(() => usePortfolioStore.setState({ isBalanceHidden: true }));
  expect(option('all').textContent).toContain('••••');

  fireEvent.click(option(first.accountId));
  expect(useLinkedPredictionAccountStore.getState()).toMatchObject({
    portfolioSelection: first.accountId,
    tradingAccount: null,
  });
  await waitFor(() => expect(isOpen()).toBe(false));
});

test('the accounts are managed on their own screen, which opens once the sheet has gone', async () => {
  const openScreen = jest.fn(() => expect(isOpen()).toBe(false));
  provideConnectedAccountsScreen(openScreen);
  await openFilter({});
  fireEvent.click(screen.getByTestId('portfolio.account-filter.manage'));
  expect(openScreen).not.toHaveBeenCalled();
  await waitFor(() => expect(openScreen).toHaveBeenCalledTimes(1));
});
