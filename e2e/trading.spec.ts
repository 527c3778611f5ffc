import { steerHabits } from '../sandbox/world/money/habits.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { profileOf } from '../sandbox/world/people/profiles.ts';
import { NEW_CONTRACT } from '../sandbox/world/venue/approvals.ts';
import { venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { delayApprovals } from '../sandbox/world/venue/venueSetup.ts';
import { enterByCode, expect, openApp, shown, takePictures, test } from './app.ts';
import { linkAccounts } from './linkedAccounts.ts';

test('somebody new signs in and finds the trading account ready without a press', async ({
  page,
  sandbox,
}) => {
  await openApp(page);
  await enterByCode(page, sandbox, 'new@example.com');
  const { person } = personByEmail(sandbox, 'new@example.com');
  await expect
    .poll(() => venueAccountOf(sandbox, person.id))
    .toMatchObject({ isDeployed: true, isAuthorized: true, isApproved: true });
  expect(profileOf(sandbox, person).polymarketWalletType).toBe('deposit');

  await openApp(page, '/gallery');
  await expect(page.getByTestId('gallery.setup.state')).toHaveText('ready, $75');
});

test('the setup sheet shows a failed step, and a retry waits for late approvals', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/status of 409/);
  const body = { error: { code: 'RELAYER_BUSY', message: 'Polymarket is busy. Please try again.' } };
  const mend = sandbox.faults.add({
    kind: 'error',
    path: /approvals\/execute$/,
    status: 409,
    body,
    times: Infinity,
  });
  await openSignedIn('/gallery', { ready: false });
  await expect(page.getByTestId('gallery.setup.state')).toHaveText('needs_setup, approvals_needed');

  await page.getByTestId('gallery.setup.open').click();
  const sheet = page.getByTestId('tradingSetup').filter({ visible: true });
  await expect(sheet.getByRole('alert')).toHaveText('Polymarket is busy. Please try again.');
  await takePictures(page, 'setup-failed');

  mend();
  delayApprovals(sandbox, 3000);
  await sheet.getByRole('button', { name: 'Retry' }).click();
  await takePictures(page, 'setup-running');
  await expect(sheet).toContainText("You're All Set", { timeout: 30_000 });
  await takePictures(page, 'setup-complete');
  await sheet.getByTestId('tradingSetup.done').click();
  await expect(sheet).toHaveCount(0);
  await expect(page.getByTestId('gallery.setup.state')).toHaveText('ready, $75');
});

test('about a contract that nobody knows, and about a hash that nobody can read, the person decides', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  steerHabits(sandbox, ['approves-an-unknown-contract', 'tells-only-the-hash-of-approvals']);
  const ada = await openSignedIn('/gallery', { ready: false });
  await expect(page.getByTestId('gallery.setup.state')).toHaveText('needs_setup, approvals_needed');
  await page.getByTestId('gallery.setup.open').click();
  await expect(shown(page, 'venueApproval.contract')).toContainText(NEW_CONTRACT);
  await takePictures(page, 'approval-contract');
  await shown(page, 'venueApproval.agree').click();
  await expect(shown(page, 'tradingSetup')).toContainText("You're All Set", { timeout: 30_000 });
  await shown(page, 'tradingSetup.done').click();

  const [safe] = await linkAccounts(page, sandbox, ada);
  venueAccountOf(sandbox, safe.holder).isApproved = false;
  await page.getByTestId('gallery.accounts.picker').click();
  await shown(page, `prediction.account-picker.${safe.accountId}`).click();
  await expect(shown(page, 'venueApproval')).toContainText('Sign without seeing it?');
  await takePictures(page, 'approval-unseen');
  await shown(page, 'venueApproval.agree').click();
  await expect.poll(() => venueAccountOf(sandbox, safe.holder).isApproved).toBe(true);
});
