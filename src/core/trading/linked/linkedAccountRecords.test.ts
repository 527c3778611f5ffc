import { findCosts } from '@test/altered';
import * as v from 'valibot';
import { AccountList } from './linkedAccountRecords';

test('only what names an account, or signs for it, can cost the list', async () => {
  const account = {
    accountId: 'linked:1',
    accountAddress: '0x1',
    funderAddress: '0x2',
    signerAddress: '0x3',
    signatureType: 2,
    walletType: 'safe',
    ownershipStatus: 'verified',
    providerAuthentication: 'ready',
    canSign: true,
    label: 'Savings',
  };
  const { all, record } = await findCosts(
    { accounts: [account] },
    (answer) => v.parse(AccountList, answer),
    ({ accounts }) => accounts.map((one) => [one.label.trim(), one.funderAddress.toLowerCase()]),
  );
  expect(all).toEqual(
    ['accountId', 'accountAddress', 'signerAddress', 'signatureType'].map((field) => `accounts[0].${field}`),
  );
  expect(record).toEqual([]);
});
