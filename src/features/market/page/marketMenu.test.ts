import { describeWithdraw } from './MarketMenu';

const [WALLET, SAFE] = ['0xaa', '0xbb'];
const user = { polymarketProxyAddress: WALLET, polymarketLegacySafeAddress: SAFE };
const account = { platform: 'polymarket', tradingBalance: '12', isBalanceLoaded: true };

test.each([
  ['cash', account, user, { platform: 'polymarket' }],
  ['cash on the exchange', { ...account, platform: 'hyperliquid' }, user, {}],
  ['cash that is not read yet', { ...account, isBalanceLoaded: false }, user, undefined],
  ['no cash', { ...account, tradingBalance: null }, { polymarketProxyAddress: WALLET }, undefined],
  [
    'cash in an old Safe only',
    { ...account, tradingBalance: '0' },
    user,
    { mode: 'moveToDeposit', sourceProxyAddress: SAFE, targetProxyAddress: WALLET },
  ],
])('whoever has %s is led on accordingly', (_, cash, person, fields) => {
  const withdrawal = describeWithdraw(cash, person);
  if (fields) expect(withdrawal).toMatchObject(fields);
  else expect(withdrawal).toBeUndefined();
});
