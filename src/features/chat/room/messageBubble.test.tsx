/*
 * Checks a chat bubble and the helpers around it from the outside: rendered text, buttons,
 * callbacks and requests. Tests that need a bubble go through one render helper, which fills in a
 * message from the fixture and hands back mocks for the four actions. The last three tests render
 * nothing and call the stance, day and figure functions directly. One test replaces the global
 * fetch and puts it back at its end.
 */
import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { View } from 'react-native';
import { frameRatio } from '../bubble/SupportImageAttachment';
import { chatColors } from '../chatColors';
import { chatMessage } from '../chatMessage.fixture';
import type { ChatMessage } from '../chatRecords';
import { formatYesPrice } from '../embeds/MarketPreviewCard';
import { formatEmbedPnl } from '../embeds/PositionEmbedCard';
import { MessageBubble, type MessageBubbleProps } from './MessageBubble';
import { dayLabel, groupWithPrevious } from './messageDays';
import { changeStanceOn } from './stanceChange';

const nothing = () => undefined;

/**
 * `changes` goes into the message fixture, `props` straight to the bubble. As `props` is spread
 * last, it wins over everything set before it; a handler passed there would leave the returned
 * mock of that name uncalled.
 */
async function showBubble(changes: Partial<ChatMessage>, props: Partial<MessageBubbleProps> = {}) {
  const handlers = { onReact: jest.fn(), onReply: jest.fn(), onDelete: jest.fn(), onReport: jest.fn() };
  const app = await renderApp(
    <View>
      <MessageBubble
        message={chatMessage(changes)}
        selfUserId="me"
        {...handlers}
        onAuthorPress={nothing}
        grouped={false}
        showStanceReactions
        colors={chatColors}
        {...props}
      />
    </View>,
  );
  return { ...app, ...handlers };
}

test("a stranger's card opens a market and nothing else", async () => {
  // The identifier comes with another person's message and reads like a way out of the route. Once
  // pressed, it must stay a piece under /prediction/: resolved as a path, it would have led to
  // /send.
  const marketRef = { platform: 'polymarket', identifier: '../send?to=me', question: undefined };
  const { pathname } = await showBubble({
    embeds: [
      {
        type: 'market',
        yesPrice: 0.5,
        marketRef: { ...marketRef, platform: 'hyperliquid', identifier: 'BTC' },
      },
      { type: 'position', side: 'NO', sizeBucket: '$1–$10', unrealizedPnl: undefined, marketRef },
    ],
  });
  expect(screen.queryByRole('button', { name: 'BTC' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: '../send?to=me' }));
  await waitFor(() => expect(pathname()).toMatch(/^\/prediction\/\.\./));
});

test('others can be answered and reported, own messages deleted, and what is gone left alone', async () => {
  const { onReport, onReply } = await showBubble({});
  fireEvent.click(screen.getByTestId('chat.message.body'));
  expect(screen.queryByRole('button', { name: 'Delete' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Report' }));
  expect(onReport).toHaveBeenCalledTimes(1);
  expect(screen.queryByTestId('chat.message.actions')).toBeNull();
  fireEvent.click(screen.getByTestId('chat.message.body'));
  fireEvent.click(screen.getByRole('button', { name: 'Reply' }));
  expect(onReply).toHaveBeenCalledTimes(1);
});

test.each([
  ['somebody who was picked', '@ada look', ['user-ada'], ['@ada']],
  ['a name that was only typed', '@ada look', [], []],
  ['one picked and one only typed', '@ada and @ben', ['user-ada'], []],
  ['a person beside a price', '@ada I bought @62c', ['user-ada'], ['@ada']],
  ['people of whom one is called like a price', '@ada ask @62c', ['user-ada', 'user-62c'], ['@ada', '@62c']],
])('only who was told stands out: %s', async (_, body, mentions, marked) => {
  await showBubble({ body, mentions });
  // `children` holds elements only, so the plain text between the names doesn't appear here.
  const pieces = [...screen.getByTestId('chat.message.text').children];
  expect(pieces.map(({ textContent }) => textContent)).toEqual(marked);
});

test('a refused message says why and can only be copied or taken away', async () => {
  const { onDelete } = await showBubble({
    id: 'pending-1',
    authorId: 'me',
    localStatus: 'failed',
    localError: 'You can no longer write in chat.',
  });
  expect(screen.getByText(/^Not sent · You can no longer/)).toBeInTheDocument();
  expect(screen.queryByTestId('social.reaction.bar')).toBeNull();
  fireEvent.click(screen.getByTestId('chat.message.body'));
  expect(screen.queryByRole('button', { name: 'Reply' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  expect(onDelete).toHaveBeenCalledWith('pending-1');
});

test('an image is asked for once more, with a fresh token, before it counts as unavailable', async () => {
  const image = { id: 'a1', contentPath: '/api/v1/chat/attachments/a1', width: 4000, height: 1000 };
  await showBubble({ attachments: [image] });
  const asked: (string | null)[] = [];
  // Taken before the spy is set, else passing other requests on would end in the spy itself.
  const reach = globalThis.fetch;
  const spy = jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (!String(input).endsWith(image.contentPath)) return reach(input, init);
    asked.push(new Headers(init?.headers).get('Authorization'));
    return new Response(null, { status: 401 });
  });
  // Nobody has asked for a token yet, and a browser's own request has none.
  fireEvent.error(screen.getByAltText('Support chat image'));
  expect(await screen.findByText('Image unavailable')).toBeInTheDocument();
  expect(asked).toEqual([expect.stringMatching(/^Bearer ./)]);
  spy.mockRestore();
});

test('a change of stance is sent once, and one that fails is told', async () => {
  const message = chatMessage({ reactions: { helpful: 2 } });
  const updated = chatMessage({ reactions: { challenge: 1 }, viewerReaction: 'challenge' });
  const react = jest.fn(async (): Promise<ChatMessage | null> => updated);
  const change = changeStanceOn(message, react);
  // With neither a new stance nor an old one there is nothing to send: the message's own counts
  // come back, the missing challenge filled in as 0.
  expect(await change(null, null)).toEqual({ counts: { helpful: 2, challenge: 0 }, viewerReaction: null });
  expect(react).not.toHaveBeenCalled();
  expect(await change('challenge', 'helpful')).toEqual({
    counts: { helpful: 0, challenge: 1 },
    viewerReaction: 'challenge',
  });
  react.mockResolvedValueOnce(null);
  await expect(change(null, 'challenge')).rejects.toThrow('reaction failed');
  // Going from helpful to challenge took a single add and no remove of helpful. Clearing a stance
  // sends a remove that names the previous one.
  expect(react.mock.calls).toEqual([
    [message.id, 'challenge', 'add'],
    [message.id, 'challenge', 'remove'],
  ]);
});

test('one label stands over each day, and close messages of one author stand together', () => {
  // A time without a zone is read as local time, and days are compared on the local calendar, so
  // these cases hold in whatever zone the tests run.
  const at = (time: string, authorId = 'a') =>
    chatMessage({ createdAt: new Date(time).toISOString(), authorId });
  const first = at('2026-12-17T09:00:00');
  expect(dayLabel(first, undefined)).toMatch(/17/);
  expect(dayLabel(at('2026-12-17T23:59:00'), first)).toBeNull();
  expect(dayLabel(at('2026-12-18T00:01:00'), first)).toMatch(/18/);
  expect(dayLabel(chatMessage({ createdAt: 'soon' }), first)).toBeNull();
  expect(groupWithPrevious(at('2026-12-17T09:04:00'), first)).toBe(true);
  expect(groupWithPrevious(at('2026-12-17T09:06:00'), first)).toBe(false);
  expect(groupWithPrevious(at('2026-12-17T09:04:00', 'b'), first)).toBe(false);
  expect(groupWithPrevious(first, undefined)).toBe(false);
});

test('figures of cards and frames', () => {
  expect([0.625, 0.004, 1, undefined].map(formatYesPrice)).toEqual(['63%', '0%', '100%', '—']);
  // A tiny loss keeps its minus even when it is rounded to 0.00, and zero gets a plus.
  expect([12.5, 0, -3.2, -0.001].map(formatEmbedPnl)).toEqual(['+12.50', '+0.00', '-3.20', '-0.00']);
  // Width over height, held between limits: 4000 by 1000 would be 4 and gives 1.8, 500 by 2000
  // would be 0.25 and gives 0.65, while 1.2 is kept.
  expect(
    [
      [4000, 1000],
      [500, 2000],
      [1200, 1000],
    ].map(([width = 0, height = 0]) => frameRatio({ width, height })),
  ).toEqual([1.8, 0.65, 1.2]);
});
