/*
 * Plays the life of a clan with two people in two browser sessions, Ada as founder and Ben as the
 * one who joins, chats, trades and leaves. Each step on a page is followed by a look at the
 * other's page or at the sandbox's own records. Founding and leaving both lose their answer on the
 * way, so the app has to arrive at the right state although it never hears that the request
 * worked. A second test covers guests and addresses that lead to no clan.
 */
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { allClans, clanBadgeOf, clanOf } from '../sandbox/world/social/clans.ts';
import { publishPost } from '../sandbox/world/social/posts.ts';
import { expect, newest, openApp, openAsAnother, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });

test('one person founds a clan, the next joins it and leaves again', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const ada = await openSignedIn('/guilds');
  await expect(newest(page, 'guild.directory').getByText('members ·').first()).toBeVisible();
  await takePictures(page, 'clans');
  await newest(page, 'guild.home.create').click();
  await newest(page, 'guild.form.name').fill('Night Shift');
  await newest(page, 'guild.form.tag').fill('night');
  await newest(page, 'guild.form.icon.wolf').click();
  await newest(page, 'guild.form.color.blue').click();
  // Name, tag, icon and colour are all set by now, so only the missing consent can hold the button
  // back.
  await expect(newest(page, 'guild.form.submit')).toBeDisabled();
  await newest(page, 'guild.form.consent').click();
  await takePictures(page, 'clans-create');
  // The clan is founded, but its answer never arrives.
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/v1/social/guilds', method: 'POST' });
  await newest(page, 'guild.form.submit').click();
  await expect(newest(page, 'guild.detail.name')).toHaveText('Night Shift');
  const clan = clanOf(sandbox, ada.id);
  // Exactly one clan may belong to Ada: if the app asks again after the lost answer, that must not
  // found a second one.
  expect(allClans(sandbox).filter(({ ownerId }) => ownerId === ada.id)).toEqual([clan]);
  await takePictures(page, 'clans-own');

  const other = await openAsAnother(browser, sandbox, 'ben@example.com');
  const ben = personByEmail(sandbox, 'ben@example.com').person;

  await newest(page, 'guild.detail.options').click();
  await page.getByRole('menuitem', { name: 'Invitations' }).click();
  await newest(page, 'guild.invites.username').fill('@ben');
  await newest(page, 'guild.invites.send').click();
  await expect(page.getByText('@ben · pending')).toBeVisible();
  await takePictures(page, 'clans-invites');

  await openApp(other, '/guilds');
  await other.getByRole('button', { name: 'Open the invitation to Night Shift' }).click();
  await expect(newest(other, 'guild.invitation.accept')).toBeDisabled();
  await takePictures(other, 'clans-invitation');
  await newest(other, 'guild.invitation.consent').click();
  await newest(other, 'guild.invitation.accept').click();
  await expect(newest(other, 'guild.detail.members')).toHaveText(/2 members/);
  // Ben's badge carries the tag in capitals, though it was typed as "night".
  expect(clanBadgeOf(sandbox, { userId: ben.id })?.tag).toBe('NIGHT');

  await newest(other, 'guild.detail.chat').click();
  await newest(other, 'chat.screen').getByRole('textbox').fill('Hello, night owls');
  await newest(other, 'chat.composer.send').click();
  await expect(newest(other, 'chat.screen').getByText('Hello, night owls')).toBeVisible();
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
  await expect(newest(page, 'guild.arena.current')).toContainText('Night Shift');
  await takePictures(page, 'clans-home');
  // A locator is looked up anew at each use, so this one also serves after the page has been
  // opened again further down.
  const activity = newest(page, 'guild.activity');
  await openApp(page, `/guilds/${clan?.id}`);
  await expect(activity.getByTestId('guild.badge')).toBeVisible();
  await takePictures(page, 'clans-activity');

  await newest(other, 'guild.detail.members').click();
  await expect(other.getByText('@ada · Owner')).toBeVisible();
  await takePictures(other, 'clans-members');
  await newest(other, 'guild.detail.header.back').click();

  // Playwright dismisses dialogs nobody listens to, so this has to stand before "Leave clan" is
  // pressed or the question would be answered with no.
  other.on('dialog', (dialog) => void dialog.accept());
  await newest(other, 'guild.detail.options').click();
  sandbox.faults.add({ kind: 'lose-answer', path: `/api/v1/social/guilds/${clan?.id}/leave` });
  await other.getByRole('menuitem', { name: 'Leave clan' }).click();
  await expect(newest(other, 'guild.home.create')).toBeVisible();
  // Leaving keeps the membership on record, and a repeated request must not add another. That Ben
  // is out shows in the badge, which is null from now on.
  expect(clan?.memberships.filter(({ userId }) => userId === ben.id)).toHaveLength(1);
  expect(clanBadgeOf(sandbox, { userId: ben.id })).toBeNull();
  await openApp(page, `/guilds/${clan?.id}`);
  // Waiting for his name first proves that the activity has loaded; on an empty page the missing
  // badge would mean nothing. The post stays after he has left, only the badge goes.
  await expect(activity.getByText('@ben')).toBeVisible();
  await expect(activity.getByTestId('guild.badge')).toHaveCount(0);
});

test('guests read clans, and a damaged address opens none', async ({ page, sandbox }) => {
  const [clan] = allClans(sandbox);
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(page).toHaveURL(/prediction/);
  // Capitals in the id still lead to the clan.
  await openApp(page, `/guilds/${clan?.id.toUpperCase()}`);
  await expect(newest(page, 'guild.detail.name')).toHaveText(clan?.name ?? '');
  await expect(newest(page, 'guild.detail.options')).toHaveCount(0);
  await takePictures(page, 'clans-guest');
  await openApp(page, '/guilds/create');
  await expect(newest(page, 'guild.signIn')).toBeVisible();
  // One id is too short, one holds an encoded slash and reads "../me" when decoded, and one is a
  // real id with a character too many. All three must end on the same notice.
  for (const id of ['12', '..%2Fme', `${clan?.id}0`]) {
    await openApp(page, `/guilds/${id}`);
    await expect(newest(page, 'guild.detail.missing')).toBeVisible();
  }
});
