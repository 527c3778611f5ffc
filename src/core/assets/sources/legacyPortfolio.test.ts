import { findCosts } from '@test/altered';
import * as v from 'valibot';
import { LegacyPortfolio } from './legacyPortfolio';

const answer = {
  userPortfolio: [
    {
      address: '0xabc',
      chainID: 'base',
      balance: '2500000',
      decimals: 6,
      uiAmount: 2.5,
      name: 'USD Coin',
      symbol: 'USDC',
      logoURI: '',
      categories: [],
      priceUsd: 1,
      valueUsd: 2.5,
      is_native: false,
      verified: true,
    },
  ],
  walletBalances: { '0xabc': 2.5 },
  userBalance: 2.5,
  userPNL: { totalPnL: 1, percentageChange: 2 },
};
const read = (body: unknown) => v.parse(LegacyPortfolio, body);

test('a row needs its token and its exact amount; one that lacks them makes the list incomplete', async () => {
  const draw = ({ userPortfolio, userBalance }: ReturnType<typeof read>) =>
    userPortfolio.map((row) => [
      row.symbol.toUpperCase(),
      row.name.trim(),
      String(row.valueUsd + userBalance),
    ]);
  const { all, record } = await findCosts(answer, read, draw);
  expect(all).toEqual(['userPortfolio']);
  expect(record).toEqual(
    ['address', 'chainID', 'balance', 'decimals'].map((field) => `userPortfolio[0].${field}`),
  );
  const [row] = answer.userPortfolio;
  const partial = read({ ...answer, userPortfolio: [row, { ...row, balance: null }] });
  expect(partial).toMatchObject({ isPartial: true, userPortfolio: [{ symbol: 'USDC' }] });
  // What is kept on the device is read by the same schema.
  expect(read(JSON.parse(JSON.stringify(partial)))).toEqual(partial);
  expect(read({ ...answer, userBalance: null }).userBalance).toBe(2.5);
});
