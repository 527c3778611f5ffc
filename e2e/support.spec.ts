import { randomBytes } from 'node:crypto';
import { crc32, deflateSync } from 'node:zlib';
import type { Page } from '@playwright/test';
import { post } from '../sandbox/services/chat/posting.ts';
import { STAFF_EMAIL } from '../sandbox/services/chat/rooms.ts';
import { chatSteering } from '../sandbox/services/chat/steering.ts';
import { allGames } from '../sandbox/world/markets/scoreboard.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { endMembership, foundClan, joinClan } from '../sandbox/world/social/clans.ts';
import { expect, newest, openApp, openAsAnother, takePictures, test } from './app.ts';
import { talk, withText } from './chatRooms.ts';

const SLUG = 'who-will-be-the-next-mayor-of-port-halden';

test.use({ viewport: { width: 360, height: 740 } });
test.beforeEach(({ sandbox }) => {
  chatSteering(sandbox).isCrowdSilent = true;
});

async function write(page: Page, text: string) {
  await newest(page, 'chat.composer.text').fill(text);
  await newest(page, 'chat.composer.send').click();
}

async function attach(page: Page, buffer: Buffer) {
  const chooser = page.waitForEvent('filechooser');
  await newest(page, 'chat.composer.attach').click();
  await (await chooser).setFiles({ name: 'screenshot.png', mimeType: 'image/png', buffer });
}

/** A grey picture without any order in it: no JPEG of it is small. */
function noise(side: number): Buffer {
  const chunk = (name: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(name), data]);
    const ends = Buffer.alloc(8);
    ends.writeUInt32BE(data.length, 0);
    ends.writeUInt32BE(crc32(body), 4);
    return Buffer.concat([ends.subarray(0, 4), body, ends.subarray(4)]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(side, 0);
  header.writeUInt32BE(side, 4);
  header[8] = 8;
  const rows = randomBytes(side * (side + 1));
  // Each row begins with its filter: none.
  for (let row = 0; row < side; row++) rows[row * (side + 1)] = 0;
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows, { level: 0 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

test('a person shows support a screenshot, and the staff answer and settle it', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const { id } = await openSignedIn(`/prediction/${SLUG}`);
  const screenshot = await page.screenshot();
  await newest(page, 'right-edge-menu.handle').click();
  await takePictures(page, 'support-menu');
  await newest(page, 'right-edge-menu.support').click();
  await expect(newest(page, 'support.welcome')).toBeVisible();
  await takePictures(page, 'support-welcome');

  const { messages } = talk(sandbox, `support:user:${id}`);
  await attach(page, noise(3600));
  await expect(newest(page, 'chat.composer.error')).toContainText('larger than 4 MB', { timeout: 30_000 });
  await expect(newest(page, 'chat.composer.send')).toBeDisabled();
  expect(messages).toHaveLength(0);

  // Whoever is quick does not send the message without its photo.
  await attach(page, screenshot);
  await write(page, 'My deposit is not here.');
  await expect(withText(page, 'My deposit').getByLabel(/Open support chat image/)).toBeVisible();
  await expect.poll(() => messages.map(({ attachments }) => attachments.length)).toEqual([1]);
  await expect(newest(page, 'chat.composer.image')).toHaveCount(0);
  await takePictures(page, 'support-sent');

  const staff = await openAsAnother(browser, sandbox, STAFF_EMAIL, '/support');
  const entry = newest(staff, `support.inbox.${id}`);
  await expect(entry).toContainText('Open');
  await takePictures(staff, 'support-inbox');
  await entry.getByText(/Last message/).click();
  await expect(withText(staff, 'My deposit').getByLabel(/Open support chat image/)).toBeVisible();
  await write(staff, 'It arrives within the hour.');
  await expect(withText(page, 'within the hour')).toBeVisible();
  await newest(staff, 'support.thread.resolve').click();
  await expect(newest(staff, 'support.thread.reopen')).toBeVisible();
  await takePictures(staff, 'support-thread');
  await newest(staff, 'support.thread.back').click();
  await expect(entry).toContainText('Resolved');
  expect(talk(sandbox, `support:user:${id}`).resolvedAt).toBeDefined();

  await write(page, 'It is still missing.');
  await expect(entry).toContainText('Open', { timeout: 20_000 });
});

test('one joins a market’s talk from its takes, and room and preview count the same', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn(`/prediction/${SLUG}`);
  const openTakes = () => newest(page, 'prediction.detail.proof.takes.open').click();
  await newest(page, 'prediction.detail.proof.takes.open').scrollIntoViewIfNeeded();
  await takePictures(page, 'talk-proof');
  await openTakes();
  const rows = page.getByTestId('social.traderTalk.message').filter({ visible: true });
  await expect(rows).toHaveCount(3);
  await takePictures(page, 'talk-takes');

  const { messages } = talk(sandbox, `market:polymarket:${SLUG}`);
  const { person: ben } = personByEmail(sandbox, 'ben@example.com');
  await newest(page, 'social.traderTalk.join').click();
  await newest(page, 'chat.composer.text').pressSequentially('@be');
  await newest(page, 'chat.mentions.ben').click();
  await newest(page, 'chat.composer.text').pressSequentially('The harbour votes late.');
  await newest(page, 'chat.composer.send').click();
  await expect(rows.first()).toContainText('The harbour votes late.');
  expect(
    messages.filter(({ body }) => body.endsWith('The harbour votes late.')).map(({ mentions }) => mentions),
  ).toEqual([[ben.id]]);
  await newest(page, 'chat.composer.text').scrollIntoViewIfNeeded();
  await takePictures(page, 'talk-joined');

  const other = rows.nth(1);
  const helpful = (place: typeof other) => place.getByTestId('social.reaction.helpful');
  const before = messages.at(-2)?.crowdStances.helpful ?? 0;
  await helpful(other).click();
  await expect(helpful(other)).toHaveAccessibleName(`Helpful, ${before + 1}`);
  await newest(page, 'social.traderTalk.viewAll').click();
  await expect(withText(page, 'The harbour votes late.')).toBeVisible();
  const inRoom = withText(page, messages.at(-2)?.body ?? '').last();
  await expect(helpful(inRoom)).toHaveAccessibleName(`Helpful, ${before + 1}`);
  await helpful(inRoom).click();
  await expect(helpful(inRoom)).toHaveAccessibleName(`Helpful, ${before}`);
  await page.goBack();
  await openTakes();
  await expect(helpful(rows.nth(1))).toHaveAccessibleName(`Helpful, ${before}`);

  const [game] = allGames(sandbox);
  await openApp(page, `/sports/game/${game?.plan.gameId}`);
  await newest(page, 'sports.scoreboard.talk').click();
  await expect(newest(page, 'social.traderTalk.viewAll')).toBeVisible();
  await takePictures(page, 'talk-game');
});

test('whoever is removed from a clan loses its room at once', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const ada = await openSignedIn();
  const { person: ben } = personByEmail(sandbox, 'ben@example.com');
  const clan = foundClan(sandbox, ben.id, { name: 'Night Desk', tag: 'NIGHT', icon: 'moon', color: 'blue' });
  joinClan(sandbox, clan, ada.id);
  const name = `guild:${clan.id}`;
  post(sandbox, ben, talk(sandbox, name).room, { body: 'Between us', clientMsgId: 'ben-1' });
  await openApp(page, `/chat/${encodeURIComponent(name)}`);
  await expect(withText(page, 'Between us')).toBeVisible();
  endMembership(sandbox, clan, ada.id);
  await expect(newest(page, 'chat.room.denied')).toBeVisible();
  await expect(page.getByText('Between us')).toHaveCount(0);
});
