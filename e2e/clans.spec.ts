import type { Page } from '@playwright/test';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { allClans, clanBadgeOf, clanOf } from '../sandbox/world/social/clans.ts';
import { publishPost } from '../sandbox/world/social/posts.ts';
import { enterByCode, expect, openApp, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });

/** The newest screen's: those below it stay in the page. */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).last();

test('one person founds a clan, the next joins it and leaves again', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const ada = await openSignedIn('/guilds');
  await expect(shown(page, 'guild.directory').getByText('members ·').first()).toBeVisible();
  await takePictures(page, 'clans');
  await shown(page, 'guild.home.create').click();
  await shown(page, 'guild.form.name').fill('Night Shift');
  await shown(page, 'guild.form.tag').fill('night');
  await shown(page, 'guild.form.icon.wolf').click();
  await shown(page, 'guild.form.color.blue').click();
  await expect(shown(page, 'guild.form.submit')).toBeDisabled();
  await shown(page, 'guild.form.consent').click();
  await takePictures(page, 'clans-create');
  // The clan is founded, but its answer never arrives.
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/v1/social/guilds', method: 'POST' });
  await shown(page, 'guild.form.submit').click();
  await expect(shown(page, 'guild.detail.name')).toHaveText('Night Shift');
  const clan = clanOf(sandbox, ada.id);
  expect(allClans(sandbox).filter(({ ownerId }) => ownerId === ada.id)).toEqual([clan]);
  await takePictures(page, 'clans-own');

  const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
  const other = await context.newPage();
  await openApp(other);
  await enterByCode(other, sandbox, 'ben@example.com');
  const ben = personByEmail(sandbox, 'ben@example.com').person;

  await shown(page, 'guild.detail.options').click();
  await page.getByRole('menuitem', { name: 'Invitations' }).click();
  await shown(page, 'guild.invites.username').fill('@ben');
  await shown(page, 'guild.invites.send').click();
  await expect(page.getByText('@ben · pending')).toBeVisible();
  await takePictures(page, 'clans-invites');

  await openApp(other, '/guilds');
  await other.getByRole('button', { name: 'Open the invitation to Night Shift' }).click();
  await expect(shown(other, 'guild.invitation.accept')).toBeDisabled();
  await takePictures(other, 'clans-invitation');
  await shown(other, 'guild.invitation.consent').click();
  await shown(other, 'guild.invitation.accept').click();
  await expect(shown(other, 'guild.detail.members')).toHaveText(/2 members/);
  expect(clanBadgeOf(sandbox, { userId: ben.id })?.tag).toBe('NIGHT');

  await shown(other, 'guild.detail.chat').click();
  await shown(other, 'chat.screen').getByRole('textbox').fill('Hello, night owls');
  await shown(other, 'chat.composer.send').click();
  await expect(shown(other, 'chat.screen').getByText('Hello, night owls')).toBeVisible();
  await takePictures(other, 'clans-chat');
  await other.goBack();

  // What Ben trades from now on stands on the clan's page, with its badge beside his name.
  const { market, outcome, price, shares } = givePosition(sandbox, ben.id);
  const at = sandbox.now();
  publishPost(sandbox, {
    authorId: ben.id,
    source: 'first trade',
    createdAt: at,
    executedAt: at,
    market,
    outcome,
    price,
    trade: { action: 'BUY', shares, hash: '0x1' },
    commentary: null,
    visibility: 'public',
    sizeVisibility: 'exact',
  });
  await openApp(page, '/guilds');
  await expect(shown(page, 'guild.arena.current')).toContainText('Night Shift');
  await takePictures(page, 'clans-home');
  const activity = shown(page, 'guild.activity');
  await openApp(page, `/guilds/${clan?.id}`);
  await expect(activity.getByTestId('guild.badge')).toBeVisible();
  await takePictures(page, 'clans-activity');

  await shown(other, 'guild.detail.members').click();
  await expect(other.getByText('@ada · Owner')).toBeVisible();
  await takePictures(other, 'clans-members');
  await shown(other, 'guild.detail.header.back').click();

  other.on('dialog', (dialog) => void dialog.accept());
  await shown(other, 'guild.detail.options').click();
  sandbox.faults.add({ kind: 'lose-answer', path: `/api/v1/social/guilds/${clan?.id}/leave` });
  await other.getByRole('menuitem', { name: 'Leave clan' }).click();
  await expect(shown(other, 'guild.home.create')).toBeVisible();
  expect(clan?.memberships.filter(({ userId }) => userId === ben.id)).toHaveLength(1);
  expect(clanBadgeOf(sandbox, { userId: ben.id })).toBeNull();
  await openApp(page, `/guilds/${clan?.id}`);
  await expect(activity.getByText('@ben')).toBeVisible();
  await expect(activity.getByTestId('guild.badge')).toHaveCount(0);
  await context.close();
});

test('guests read clans, and a damaged address opens none', async ({ page, sandbox }) => {
  const [clan] = allClans(sandbox);
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(page).toHaveURL(/prediction/);
  await openApp(page, `/guilds/${clan?.id.toUpperCase()}`);
  await expect(shown(page, 'guild.detail.name')).toHaveText(clan?.name ?? '');
  await expect(shown(page, 'guild.detail.options')).toHaveCount(0);
  await takePictures(page, 'clans-guest');
  await openApp(page, '/guilds/create');
  await expect(shown(page, 'guild.signIn')).toBeVisible();
  for (const id of ['12', '..%2Fme', `${clan?.id}0`]) {
    await openApp(page, `/guilds/${id}`);
    await expect(shown(page, 'guild.detail.missing')).toBeVisible();
  }
});
