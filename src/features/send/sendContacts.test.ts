import { startTestApp } from '@test/testApp';
import { fastStore } from '@/platform/storage';
import { useSendContactsStore } from './sendContacts';

const book = () => useSendContactsStore.getState();

test('everybody has their own contacts, and finds them again', async () => {
  const { signOut, signIn } = await startTestApp();
  const id = book().addContact({ address: '0x1', chain: 'base', label: 'Maya' });
  book().recordSend({ address: '0x2', chain: 'base', label: 'Prediction Markets' });

  await signOut();
  expect(book()).toMatchObject({ contacts: {}, recents: [] });
  book().recordSend({ address: '0x3', chain: 'base' });
  await signIn('grace@example.com');
  expect(book()).toMatchObject({ contacts: {}, recents: [] });
  book().recordSend({ address: '0x4', chain: 'base' });

  await signOut();
  await signIn('ada@example.com');
  expect(book().getContactByAddress('0x1', 'base')).toMatchObject({ id, label: 'Maya' });
  expect(book().recents.map(({ address }) => address)).toEqual(['0x2']);
});

test('contacts are renamed and removed', async () => {
  await startTestApp();
  const id = book().addContact({ address: '0x1', chain: 'base', label: 'Maya' });
  book().updateContact(id, { label: 'Maya K.' });
  book().updateContact('unknown', { label: 'Nobody' });
  expect(Object.values(book().contacts)).toMatchObject([{ id, address: '0x1', label: 'Maya K.' }]);
  book().removeContact(id);
  expect(book().contacts).toEqual({});
});

test('the last twenty recipients stay, the newest first', async () => {
  await startTestApp();
  for (let index = 0; index < 21; index += 1) {
    book().recordSend({ address: `0x${index}`, chain: 'base', label: `No. ${index}`, tokenSymbol: 'USDC' });
  }
  expect(book().recents).toHaveLength(20);
  expect(book().recents.some(({ address }) => address === '0x0')).toBe(false);

  book().recordSend({ address: '0x5', chain: 'base', note: 'again' });
  book().recordSend({ address: '0x5', chain: 'solana' });
  expect(book().getRecentsForChain('base')[0]).toMatchObject({
    address: '0x5',
    label: 'No. 5',
    sendCount: 2,
    lastTokenSymbol: 'USDC',
    lastNote: 'again',
  });
  book().addContact({ address: '0x5', chain: 'solana', label: 'Maya' });
  expect(book().getAllKnownAddresses('solana')).toEqual(['0x5']);
  book().removeRecent('0x5', 'solana');
  expect(book().getRecentsForChain('solana')).toEqual([]);
  book().clearRecents();
  expect(book().recents).toEqual([]);
});

test('another tab’s additions and a damaged entry cost no contact', async () => {
  await startTestApp();
  book().addContact({ address: '0x1', chain: 'base', label: 'Maya' });
  const [key = ''] = fastStore.keys().filter((name) => name.startsWith('nuvra-send-contacts-v1:'));
  const stored = JSON.parse(fastStore.getString(key) ?? '');
  const recents = [{ address: '0x2', chain: 'base', lastUsed: 1, sendCount: 1 }, { address: 7 }];
  fastStore.set(key, JSON.stringify({ ...stored, recents }));

  book().addContact({ address: '0x3', chain: 'base', label: 'Ines' });
  expect(book().getAllKnownAddresses('base')).toEqual(['0x1', '0x3', '0x2']);
});
