import { asyncStorage } from '@/platform/asyncStorage';
import {
  getLastSuccessfulFundingRoute,
  getLastSuccessfulRampMethod,
  setLastSuccessfulRampMethod,
} from './lastRampChoice';

test('what worked is remembered for each account, country and currency', async () => {
  const context = { accountId: 'acct-7', direction: 'buy', fiatCurrency: 'usd' } as const;
  await setLastSuccessfulRampMethod(context, 'moonpay:credit_debit_card');
  expect(await asyncStorage.getItem('@nuvra/ramp/last-method/v1:acct-7:buy::USD')).toBe(
    'moonpay:credit_debit_card',
  );
  expect(await getLastSuccessfulRampMethod({ ...context, countryCode: 'de' })).toBeNull();
  await asyncStorage.setItem('@nuvra/ramp/last-funding-route/v1:acct-7', 'swap');
  expect(await getLastSuccessfulFundingRoute('acct-7')).toBeNull();
});
