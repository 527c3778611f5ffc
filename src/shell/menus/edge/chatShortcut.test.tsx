import { tellMessage } from '@sandbox/services/chat/listeners.ts';
import { post } from '@sandbox/services/chat/posting.ts';
import { findRoom } from '@sandbox/services/chat/rooms.ts';
import { chatSteering } from '@sandbox/services/chat/steering.ts';
import { allEvents } from '@sandbox/world/markets/world.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useChatStore } from '@/features/chat/chatStore';

const badge = () => screen.getByTestId('right-edge-menu.chat').textContent?.replace(/\D/g, '');

test('the menu counts what is said in the market’s room while one is away, and opens that room', async () => {
  const { sandbox } = await startTestApp({ sockets: true });
  chatSteering(sandbox).isCrowdSilent = true;
  const slug = allEvents(sandbox).find(({ platform }) => platform === 'polymarket')?.slug ?? '';
  const roomId = `market:polymarket:${slug}`;
  const room = findRoom(sandbox, roomId);
  if (!room) throw new Error('There is no room');
  const view = await renderApp(null, { path: `/prediction/${slug}`, route: 'prediction/[slug]' });
  await screen.findByTestId('right-edge-menu.chat');
  expect(badge()).toBe('');
  await waitFor(() => expect(useChatStore.getState().connected).toBe(true));

  // The person has been there.
  act(() => useChatStore.getState().upsertRoom(roomId, {}));
  await waitFor(() => expect(useChatStore.getState().rooms[roomId]?.messages.length).toBeGreaterThan(0));
  const { person } = sandbox.signIn('grace@example.com');
  for (const clientMsgId of ['1', '2'])
    tellMessage(sandbox, post(sandbox, person, room, { body: 'News', clientMsgId }));
  await waitFor(() => expect(badge()).toBe('2'));

  fireEvent.click(screen.getByTestId('right-edge-menu.handle'));
  fireEvent.click(screen.getByTestId('right-edge-menu.chat'));
  await waitFor(() => expect(decodeURIComponent(view.pathname())).toBe(`/chat/${roomId}`));
  await waitFor(() => expect(screen.queryByTestId('right-edge-menu.chat')).toBeNull());
  // Nobody needs the connection now.
  expect(useChatStore.getState().connected).toBe(false);
}, 30_000);
