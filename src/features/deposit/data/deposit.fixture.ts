/*
 * Supplies two networks, an option that offers both, and an intent that fits the Solana one in
 * chain, provider, address family, decimals and mint. The checks therefore accept that pair as it
 * stands, and a test can spoil one field at a time. Receipts are built by spreading the same
 * intent.
 */
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import type { DepositNetwork, DepositOption } from './depositOptions';
import { SOLANA_USDC_MINT } from './depositRoutes';

export const solanaUsdc: DepositNetwork = {
  key: 'solana-usdc',
  name: 'Solana',
  chainId: '792703809',
  provider: 'polymarket-bridge',
  addressFamily: 'svm',
  decimals: 6,
  tokenContract: SOLANA_USDC_MINT,
  requiresAmount: false,
};

/**
 * The contract is in small letters; a test puts it in capitals to show that the case of hex digits
 * is ignored.
 */
export const baseUsdc: DepositNetwork = {
  key: 'base-usdc',
  name: 'Base',
  chainId: '8453',
  provider: 'relay-deposit-address',
  addressFamily: 'evm',
  decimals: 6,
  tokenContract: '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913',
  requiresAmount: false,
};

export const usdc: DepositOption = {
  id: 'polymarket-usdc',
  destination: 'polymarket',
  kind: 'cash',
  symbol: 'USDC',
  name: 'USD Coin',
  networks: [baseUsdc, solanaUsdc],
};

/** USDC on Solana into ada's Cash. */
export const usdcIntent: DepositIntent = {
  id: 'intent-1',
  userId: 'ada',
  destination: 'polymarket',
  assetKind: 'cash',
  assetSymbol: 'USDC',
  assetName: 'USD Coin',
  purpose: 'onchain_transfer',
  provider: 'polymarket-bridge',
  routeId: 'route-1',
  originChainId: '792703809',
  originNetworkName: 'Solana',
  originAddressFamily: 'svm',
  originCurrency: SOLANA_USDC_MINT,
  originTokenContract: SOLANA_USDC_MINT,
  originDecimals: 6,
  depositAddress: '4Nd1mBQtrMJVYVfKf2PJy9NZUZdTAsp7D4xWLs4gDB4T',
  destinationAddress: '0xAbCd000000000000000000000000000000000001',
  status: 'waiting',
  warnings: [],
  recordKind: 'address',
  createdAt: '2026-03-02T12:00:00.000Z',
  updatedAt: '2026-03-02T12:00:00.000Z',
};

/**
 * The amounts belong together: 25 USDC with six decimals is 25000000. `changes` is spread last, so
 * it wins even with an explicit undefined.
 */
export const receiptOf = (changes: Partial<DepositIntent> = {}): DepositIntent => ({
  ...usdcIntent,
  id: 'receipt-1',
  recordKind: 'transfer',
  status: 'detected',
  amount: '25000000',
  amountFormatted: '25',
  ...changes,
});
