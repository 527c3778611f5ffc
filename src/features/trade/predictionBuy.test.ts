import { linkAccounts } from '@test/linkedAccounts';
import { startTestApp } from '@test/testApp';
import { router } from 'expo-router';
import { useAuthStore } from '@/core/auth/authStore';
import { provideConnectedAccountsScreen } from '@/core/trading/linked/linkedAccountRecovery';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import {
  openPredictionBuyInputAction,
  type PredictionBuyInputActionPayload,
  usePredictionBuyInputActionStore,
} from './predictionBuy';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
beforeEach(() => jest.clearAllMocks());

const payload: PredictionBuyInputActionPayload = {
  eventTitle: 'Will it rain?',
  outcome: { id: 'no', label: 'No', probability: 0.38, price: 2.63, tokenId: '2', outcomeIndex: 1 },
  side: 'YES',
  tokenId: '2',
};

function expectNothingOpened(): void {
  expect(router.push).not.toHaveBeenCalled();
  expect(usePredictionBuyInputActionStore.getState().payloads.size).toBe(0);
}

test('somebody who has turned Polymarket off is led to where it says so; other venues open', async () => {
  await startTestApp();
  const { user, setUser } = useAuthStore.getState();
  setUser(user && { ...user, tradingRestriction: { scope: 'polymarket', reason: 'self_exclusion' } });
  expect(openPredictionBuyInputAction(payload)).toBeNull();
  expect(jest.mocked(router.push).mock.calls).toEqual([['/settings/stop-trading']]);
  expect(usePredictionBuyInputActionStore.getState().payloads.size).toBe(0);
  expect(openPredictionBuyInputAction({ ...payload, platform: 'other' }, 'id')).toBe('id');
});

test('a HIP-4 outcome never opens the modal', async () => {
  await startTestApp();
  expect(openPredictionBuyInputAction({ ...payload, platform: 'hyperliquid' })).toBeNull();
  expectNothingOpened();
});

test('a selected linked account without its key leads to the import instead', async () => {
  const [account] = await linkAccounts(await startTestApp(), { withKey: false });
  const openImport = jest.fn();
  provideConnectedAccountsScreen(openImport);
  useLinkedPredictionAccountStore.getState().selectTradingAccount(account);
  expect(openPredictionBuyInputAction(payload)).toBeNull();
  expect(openImport).toHaveBeenCalledWith(expect.objectContaining({ accountId: account.accountId }));
  expectNothingOpened();
  useLinkedPredictionAccountStore.getState().useMpcForTrading();
  expect(openPredictionBuyInputAction(payload, 'id')).toBe('id');
});
