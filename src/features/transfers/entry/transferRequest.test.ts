import type { FundingTransferRequest } from '@/features/deposit/entry/fundingTransferParams';
import { refuseStrangers } from './transferRequest';

const [WALLET, CASH, OLD_SAFE, LINKED, STRANGER] = ['a', 'b', 'c', 'd', 'e'].map(
  (digit) => `0x${digit.repeat(40)}`,
);
const SOLANA = 'So1anaWallet';
const person = {
  bnbWallet: WALLET,
  solWallet: SOLANA,
  polymarketProxyAddress: CASH,
  polymarketLegacySafeAddress: OLD_SAFE,
};
const linked = [{ accountAddress: LINKED ?? '', funderAddress: '' }];
const into = (recipientOverride?: string, platform?: 'hyperliquid'): FundingTransferRequest => ({
  kind: 'prediction-deposit',
  platform,
  recipientOverride,
});
const between = (sourceProxyAddress?: string, targetProxyAddress?: string): FundingTransferRequest => ({
  kind: 'prediction-withdraw',
  mode: 'moveToDeposit',
  sourceProxyAddress,
  targetProxyAddress,
});

test.each<[string, FundingTransferRequest, boolean]>([
  ['nobody in particular', into(), true],
  ['an empty address', into(''), true],
  ['the own cash, in other letters', into(CASH?.toUpperCase().replace('0X', '0x')), true],
  ['a linked account', into(LINKED), true],
  ['the own Solana wallet', into(SOLANA), true],
  ['a Solana wallet of other letters', into(SOLANA.toLowerCase()), false],
  ['a stranger', into(STRANGER), false],
  ['the old Safe and the new wallet', between(OLD_SAFE, CASH), true],
  ['the old Safe and a wallet that nothing is traded from', between(OLD_SAFE, WALLET), false],
  ['the own wallet on the exchange', into(WALLET, 'hyperliquid'), true],
  ['an own account that the exchange does not obey', into(CASH, 'hyperliquid'), false],
  ['a stranger at the end', between(OLD_SAFE, STRANGER), false],
  ['a stranger at the start', between(STRANGER, CASH), false],
])('a request that names %s counts: %#', (_, request, counts) => {
  expect(refuseStrangers(request, person, linked)).toEqual(counts ? request : { kind: 'unsupported' });
  expect(refuseStrangers(request, null, [])).toEqual({ kind: 'unsupported' });
});
