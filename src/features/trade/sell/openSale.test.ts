import { linkAccounts } from '@test/linkedAccounts';
import { startTestApp } from '@test/testApp';
import { useAuthStore } from '@/core/auth/authStore';
import { provideConnectedAccountsScreen } from '@/core/trading/linked/linkedAccountRecovery';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { openPredictionSellInputAction } from '../predictionSell';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

test('only a missing key of the account that holds the position keeps a sale from opening', async () => {
  const [account] = await linkAccounts(await startTestApp(), { withKey: false });
  const openImport = jest.fn();
  provideConnectedAccountsScreen(openImport);
  useLinkedPredictionAccountStore.getState().selectTradingAccount(account);
  const { user, setUser } = useAuthStore.getState();
  setUser(user && { ...user, tradingRestriction: { scope: 'polymarket', reason: 'self_exclusion' } });
  const position = { eventTitle: 'Rain?', tokenId: '2', outcomeLabel: 'No', curPrice: 0.4, sharesOwned: 5 };

  expect(openPredictionSellInputAction({ ...position, predictionAccountId: 'mpc' })).toMatch(
    /^prediction-sell-/,
  );
  expect(openPredictionSellInputAction({ ...position, predictionAccountId: account.accountId })).toBeNull();
  expect(openImport.mock.calls).toEqual([[expect.objectContaining({ accountId: account.accountId })]]);
});
