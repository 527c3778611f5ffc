import { givePosition } from '@sandbox/testing/givePosition.ts';
import { findAnswerCosts, findCosts } from '@test/altered';
import { startTestApp } from '@test/testApp';
import * as v from 'valibot';
import { describeActivity } from '@/features/support/SupportInboxRow';
import { t } from '@/ui/language';
import { MessageAuthorRow } from './bubble/MessageAuthorRow';
import { MessageBody } from './bubble/MessageBody';
import { chatApi } from './chatApi';
import { chatColors as colors } from './chatColors';
import { readServerFrame } from './chatFrames';
import { chatMessage } from './chatMessage.fixture';
import { ChatMessageSchema, SupportInboxEntrySchema } from './chatRecords';
import { MarketPreviewCard } from './embeds/MarketPreviewCard';
import { PositionEmbedCard } from './embeds/PositionEmbedCard';
import { dayLabel, groupWithPrevious } from './room/messageDays';
import { PreviewMessage } from './talk/PreviewMessage';

const ignore = () => undefined;
const marketRef = { platform: 'polymarket', identifier: 'rain', question: 'Will it rain?' };
const message = chatMessage({
  replyTo: { messageId: 'm', authorUsername: 'ada', bodyExcerpt: 'Why?' },
  attachments: [{ id: 'a', contentPath: '/images/a', width: 400, height: 300 }],
  embeds: [
    { type: 'position', side: 'YES', sizeBucket: '$100-1k', unrealizedPnl: 12, marketRef },
    { type: 'market', yesPrice: 0.4, marketRef },
  ],
  badges: { side: 'YES' },
  reactions: { helpful: 2 },
});
/** What an image and a card can't do without. */
const PARTS = [
  'attachments[0].id',
  'attachments[0].contentPath',
  'embeds[0].type',
  'embeds[0].side',
  'embeds[0].marketRef.platform',
  'embeds[0].marketRef.identifier',
];

test('a message only has to say which it is, whose and where', async () => {
  const costs = await findCosts(
    message,
    (record) => v.parse(ChatMessageSchema, record),
    (read) => [
      <MessageAuthorRow key="author" message={read} isOwn={false} onAuthorPress={ignore} colors={colors} />,
      <MessageBody key="body" message={read} colors={colors} isOpen={false} />,
      ...(read.embeds ?? []).map((embed) =>
        embed.type === 'position' ? (
          <PositionEmbedCard key="position" embed={embed} />
        ) : (
          <MarketPreviewCard key="market" embed={embed} />
        ),
      ),
      [dayLabel(read, message), groupWithPrevious(read, message)],
    ],
  );
  expect(costs).toEqual({ all: ['id', 'roomId', 'authorId'], record: PARTS });
});

test('a damaged message takes no others of its room along', async () => {
  const frame = {
    type: 'subscribed',
    roomId: 'r',
    recent: [message, chatMessage({ id: '2' })],
    status: 'open',
  };
  const costs = await findCosts(frame, (altered) => {
    const read = readServerFrame(JSON.stringify(altered));
    if (!read) throw new Error('Left out');
    return read;
  });
  const needed = ['id', 'roomId', 'authorId', ...PARTS].map((field) => `recent[0].${field}`);
  expect(costs).toEqual({ all: ['type', 'roomId', 'recent'], record: needed });
});

test('nor does one of a preview', async () => {
  const { sandbox, person } = await startTestApp();
  const { market } = givePosition(sandbox, person.id);
  const about = { kind: 'market', providerId: market.conditionId };
  const { roomId = '' } = await chatApi.getTraderTalkPreview(about);
  await chatApi.sendMessage(roomId, { body: 'All in', clientMsgId: 'a' });
  const costs = await findAnswerCosts(
    () => chatApi.getTraderTalkPreview(about),
    ({ messages: [first] }) =>
      first && (
        <PreviewMessage
          message={first}
          isLast
          canReact
          showReputationBadges
          onProfilePress={ignore}
          onRequireAuth={ignore}
          onReactionChange={async () => ({ counts: { helpful: 0, challenge: 0 }, viewerReaction: null })}
        />
      ),
  );
  expect(costs).toEqual({ all: ['data'], record: ['data.messages[0].id', 'data.messages[0].excerpt'] });
});

test('an entry of the support inbox is known by its room', async () => {
  const entry = {
    roomId: 'r',
    ownerUserId: 'u',
    ownerUsername: 'ada',
    resolvedAt: null,
    lastMessageAt: '2026-03-05T11:00:00Z',
    messageCount: 3,
  };
  const costs = await findCosts(
    entry,
    (record) => v.parse(SupportInboxEntrySchema, record),
    (read) => describeActivity(read, Date.parse('2026-03-05T12:00:00Z'), t),
  );
  expect(costs).toEqual({ all: ['roomId'], record: [] });
});
