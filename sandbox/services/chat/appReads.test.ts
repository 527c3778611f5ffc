import { startTestApp } from '@test/testApp';
import { chatApi } from '@/features/chat/chatApi';
import { givePosition } from '../../testing/givePosition.ts';
import { allEvents } from '../../world/markets/world.ts';
import { chatSteering } from './steering.ts';

test('the app reads what is answered about markets, games and positions', async () => {
  const { sandbox, person } = await startTestApp();
  const { market, tokenId } = givePosition(sandbox, person.id);
  const candidate = { kind: 'market', providerId: market.conditionId };
  const { roomId = '' } = await chatApi.getTraderTalkPreview(candidate);
  const context = await chatApi.getComposerContext(roomId);
  expect(context).toMatchObject({ canPost: true, position: { side: 'YES', sizeBucket: '<$100' } });

  const positionRef = context.position?.positionRef;
  expect(positionRef).toEqual({ tokenId });
  const mine = await chatApi.sendMessage(roomId, { body: 'All in', clientMsgId: 'a', positionRef });
  expect(mine).toMatchObject({
    embeds: [{ type: 'position', side: 'YES', marketRef: { question: market.question } }],
    badges: { side: 'YES' },
  });
  expect((await chatApi.getTraderTalkPreview(candidate)).messages[0]).toMatchObject({
    id: mine.id,
    badge: { kind: 'position', side: 'YES', sizeBucket: '<$100' },
  });
  expect(await chatApi.react(mine.id, 'helpful', 'add')).toMatchObject({ viewerReaction: 'helpful' });

  const game = allEvents(sandbox).find(({ odds }) => odds.kind === 'game')?.odds;
  const gameId = game?.kind === 'game' ? game.game.gameId : '';
  expect(await chatApi.getTraderTalkPreview({ kind: 'sports_game', providerId: gameId })).toMatchObject({
    state: 'ready',
    roomId: expect.stringMatching(/^market:polymarket:0x/),
  });
  expect(await chatApi.getTraderTalkPreview({ kind: 'market', providerId: '0x0' })).toMatchObject({
    state: 'unready',
  });
  expect((await chatApi.searchUsers('global', 'qu')).length).toBeGreaterThan(0);
  // Nothing that the crowd says is lost on the way.
  expect(await chatApi.listMessages('global', { limit: 50 })).toHaveLength(50);
  chatSteering(sandbox).banned.add(person.id);
  expect(await chatApi.getComposerContext(roomId)).toMatchObject({ canPost: false });
});
