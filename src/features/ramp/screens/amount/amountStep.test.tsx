import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { BuyFlowAmountProps } from '../../buy/buyFlowTypes';
import { BuyFlowAmountStep } from '../BuyFlowAmountStep';

const unread = {
  isLoading: false,
  limitLines: [],
  termsAccepted: false,
  onToggleTermsAccepted: () => undefined,
};

test.each<[string, Partial<BuyFlowAmountProps>, leadsTo: string[]]>([
  ['all is said', { isContinueDisabled: false }, ['the offer']],
  ['no amount is entered', { amount: '0' }, []],
  ['the amount is too small', { amount: '5', isRegionStateRequired: true }, []],
  ['the state is missing', { isRegionStateRequired: true }, ['the states']],
  ['the terms are still to be read', { coinbaseDisclosure: unread }, ['what stands below']],
  ['an earlier payment is looked for', { paymentHold: 'Wait' }, ['what stands below']],
])('where %s, "Continue" leads to what is missing', async (_, changes, leadsTo) => {
  const led: string[] = [];
  await renderSettled(
    <BuyFlowAmountStep
      amount="50"
      fiatCurrency={{ code: 'USD', name: 'US Dollar', symbol: '$', flag: '🇺🇸' }}
      quickAmounts={[]}
      supportedFiatCurrencies={[]}
      recommendedFiatCurrencyCodes={[]}
      onAmountChange={jest.fn()}
      onQuickAmountPress={jest.fn()}
      onSelectCurrency={jest.fn()}
      minimumAmount={10}
      onPressSelectToken={jest.fn()}
      onPressSelectPaymentMethod={jest.fn()}
      isTokenSelectionDisabled
      isTokenSelectionLoading={false}
      isPaymentMethodDisabled={false}
      isRegionStateRequired={false}
      onPressSelectRegionState={() => led.push('the states')}
      onContinue={() => led.push('the offer')}
      isContinueDisabled
      isSubmitting={false}
      {...changes}
      isSheet={false}
    />,
  );
  Object.assign(screen.getByTestId('buy.amount-scroll'), { scroll: () => led.push('what stands below') });
  fireEvent.click(screen.getByTestId('buy.continue'));
  expect(led).toEqual(leadsTo);
});
