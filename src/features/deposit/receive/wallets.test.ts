import { setStringAsync } from 'expo-clipboard';
import { canOpenLink, openLink } from '@/platform/links';
import appConfig from '../../../../app.config';
import { buildSendDeepLink, type SendDeepLinkParams, SUPPORTED_WALLETS } from './supportedWallets';
import { WalletDetectionService } from './WalletDetectionService';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));
jest.mock('@/platform/links', () => ({ canOpenLink: jest.fn(), openLink: jest.fn(async () => true) }));

const installed = new Set<string>();
let wallets: WalletDetectionService;
beforeEach(() => {
  jest.clearAllMocks();
  installed.clear();
  jest.mocked(canOpenLink).mockImplementation(async (url) => installed.has(url.split(':')[0] ?? ''));
  wallets = new WalletDetectionService();
});

const walletOf = (id: string) => {
  const wallet = wallets.getWalletById(id);
  if (!wallet) throw new Error(`There is no wallet ${id}`);
  return wallet;
};

test.each<[string, Partial<SendDeepLinkParams>, string | undefined]>([
  ['phantom', {}, 'solana:A'],
  ['phantom', { amount: 1.5, mint: 'T' }, 'solana:A?amount=1.5&spl-token=T'],
  ['phantom', { chain: 'bsc' }, undefined],
  ['solflare', { tokenContractAddress: 'T', mint: 'other' }, 'solana:A?spl-token=T'],
  ['solflare', { chain: 'base' }, undefined],
  ['solflare', { address: undefined }, undefined],
  ['trustwallet', { chain: 'bsc' }, 'trust://send?asset=c20000714&address=A'],
  ['trustwallet', { mint: 'T', amount: '2' }, 'trust://send?asset=c501_tT&address=A&amount=2'],
  ['trustwallet', { chain: 'polygon' }, undefined],
  ['metamask', {}, undefined],
  ['binance', {}, undefined],
])('%s with %j gets the link %s', (id, params, link) => {
  expect(buildSendDeepLink(walletOf(id), { chain: 'solana', address: 'A', ...params })).toBe(link);
});

test('finds the installed apps, and looks again after five minutes', async () => {
  jest.useFakeTimers();
  installed.add('phantom').add('bnc');
  expect((await wallets.getInstalledWallets()).map(({ id }) => id)).toEqual(['phantom', 'binance']);
  installed.add('solflare');
  jest.advanceTimersByTime(299_999);
  expect(await wallets.getWalletsForChain('SOLANA')).toHaveLength(2);
  jest.advanceTimersByTime(1);
  expect(await wallets.getWalletsForChain('SOLANA')).toHaveLength(3);
  jest.useRealTimers();
});

test('opens the filled-in send screen, or the app with the address on the clipboard', async () => {
  const toSolana = { chain: 'solana', address: 'A' };
  installed.add('phantom').add('solana');
  expect(await wallets.openWallet(walletOf('phantom'), toSolana)).toEqual({
    opened: true,
    addressCopied: false,
  });
  expect(openLink).toHaveBeenLastCalledWith('solana:A');
  expect(setStringAsync).not.toHaveBeenCalled();

  installed.delete('solana');
  expect(await wallets.openWallet(walletOf('phantom'), toSolana)).toEqual({
    opened: true,
    addressCopied: true,
  });
  expect(openLink).toHaveBeenLastCalledWith('phantom://');
  expect(setStringAsync).toHaveBeenCalledWith('A');

  const failed = { opened: false, addressCopied: false };
  expect(await wallets.openWallet(walletOf('rabby'), toSolana)).toEqual(failed);
  // Nobody should be told to paste what was never copied.
  jest.mocked(setStringAsync).mockRejectedValueOnce(new Error('No clipboard'));
  expect(await wallets.openWallet(walletOf('phantom'), toSolana)).toEqual(failed);
});

test('the phone may be asked for every scheme', () => {
  const declared = appConfig.ios?.infoPlist?.LSApplicationQueriesSchemes;
  expect(declared).toEqual([...SUPPORTED_WALLETS.map(({ scheme }) => scheme.replace('://', '')), 'solana']);
});
