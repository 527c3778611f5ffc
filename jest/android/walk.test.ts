import { lastCodeFor, readyPerson } from '@sandbox/testing/readyPerson.ts';
import { screen, userEvent, within } from '@testing-library/react-native';
import { GLOBAL_DESTINATIONS } from '@/frame/tabs/destinations';
import { sandbox } from './outside';
import { isDrawn, launch, press, settle, shown, until } from './phone';

const OUTCOME = /^prediction\.marketCard\.outcome/;

const prices = () =>
  within(screen.getByTestId('tab.markets'))
    .queryAllByText(/\d¢/)
    .map((price) => price.children.join(''))
    .join(' ');

test('a guest watches the odds, signs in to buy, visits every tab and signs out', async () => {
  const ada = readyPerson(sandbox, 'ada@example.com');
  await launch();
  await until('the splash is gone', () => !isDrawn('app.splash'));
  await press('onboarding.continueAsGuest');
  await shown(OUTCOME);
  await settle();

  const first = prices();
  expect(first).toMatch(/\d¢/);
  await until('a price moves', () => prices() !== first);

  await press(OUTCOME);
  await shown('authPrompt');
  await userEvent.paste(await shown('signIn.email'), ada.email);
  await press('signIn.sendCode');
  await shown('signIn.verify');
  await userEvent.paste(screen.getByLabelText('Verification code'), lastCodeFor(sandbox, ada.email) ?? '');
  await until('the prompt is gone', () => !screen.queryByTestId('authPrompt'));
  await settle();

  await press(OUTCOME);
  await shown('prediction.buy');
  await press('number-keyboard.5');
  await until('the order has a price', () => screen.queryByText(/Potential payout/));
  await settle();
  await press('input-action.close');

  for (const destination of [...GLOBAL_DESTINATIONS].reverse()) {
    await press(`tabBar.${destination}`);
    await shown(`tab.${destination}`);
    await settle();
    expect(await shown(`tabBar.${destination}`)).toBeSelected();
  }

  await until('the dock shows the cash', () => screen.queryByLabelText(/^Cash, \$\d/) !== null);
  await press('tabBar.portfolio');
  await press('portfolio.header.avatar');
  await press('app-swipe-menu.account');
  await shown('account');
  await settle();
  expect(await shown('account.evm')).toHaveTextContent(new RegExp(ada.evm.slice(0, 7), 'i'));
  await press('account.signOut');
  await press('signOut.confirm');
  await shown('onboarding');
  await settle();
  expect(screen.queryByText(/\bada\b/i, { includeHiddenElements: true })).toBeNull();
});
