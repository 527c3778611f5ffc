import { act, fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { chatApi } from '../chatApi';
import { chatMessage } from '../chatMessage.fixture';
import type { ChatUserMatch } from '../chatRecords';
import { pickCompressedSupportImage } from '../images/supportImage';
import { ChatComposer } from './ChatComposer';
import { keyboardOverlap, liftOver } from './keyboardLift';

jest.mock('../images/supportImage', () => ({ pickCompressedSupportImage: jest.fn() }));

const wait = (milliseconds: number) => act(() => new Promise((resolve) => setTimeout(resolve, milliseconds)));
const field = () => screen.getByTestId<HTMLTextAreaElement>('chat.composer.text');
const sendButton = () => screen.getByTestId('chat.composer.send');

/** Types a whole text: the caret then stands at its end. */
function type(text: string) {
  fireEvent.change(field(), { target: { value: text } });
  field().setSelectionRange(text.length, text.length);
  fireEvent.select(field());
}

async function showComposer(roomId = 'global') {
  const onSend = jest.fn<Promise<unknown>, [object]>(async () => true);
  const onCancelReply = jest.fn();
  const replyTarget = chatMessage();
  await renderSettled(
    <ChatComposer roomId={roomId} onSend={onSend} replyTarget={replyTarget} onCancelReply={onCancelReply} />,
  );
  return { onSend, onCancelReply, replyTarget };
}

test('people are looked up once the typing pauses, and only the latest answer is shown', async () => {
  const answers = new Map<string, (users: ChatUserMatch[]) => void>();
  const search = jest
    .spyOn(chatApi, 'searchUsers')
    .mockImplementation((_room, query) => new Promise((resolve) => answers.set(query, resolve)));
  const { onSend, replyTarget } = await showComposer();
  const tracy = { userId: 'user-7', username: 'tracy', avatarUrl: undefined };

  type('hi @t');
  await wait(50);
  type('hi @tr');
  await wait(200);
  type('hi @tra');
  await wait(200);
  expect(search.mock.calls).toEqual([
    ['global', 'tr'],
    ['global', 'tra'],
  ]);
  await act(async () => answers.get('tr')?.([tracy]));
  expect(screen.queryByTestId('chat.mentions')).toBeNull();
  await act(async () => answers.get('tra')?.([tracy]));
  fireEvent.click(screen.getByTestId('chat.mentions.tracy'));
  expect(field()).toHaveValue('hi @tracy ');
  expect(screen.queryByTestId('chat.mentions')).toBeNull();
  expect(field()).toHaveFocus();

  await act(async () => fireEvent.click(sendButton()));
  expect(onSend).toHaveBeenCalledWith({
    body: 'hi @tracy ',
    replyTo: replyTarget,
    mentions: ['user-7'],
    image: undefined,
  });
});

test('a draft stays until it is taken', async () => {
  const { onSend, onCancelReply } = await showComposer();
  type('  \n ');
  fireEvent.click(sendButton());
  expect(onSend).not.toHaveBeenCalled();

  type('hello');
  onSend.mockResolvedValueOnce(false);
  await act(async () => fireEvent.click(sendButton()));
  expect(field()).toHaveValue('hello');
  onSend.mockRejectedValueOnce(new Error('chat request timed out'));
  await act(async () => fireEvent.click(sendButton()));
  expect(screen.getByTestId('chat.composer.error')).toHaveTextContent('chat request timed out');
  onSend.mockRejectedValueOnce('lost');
  await act(async () => fireEvent.click(sendButton()));
  expect(screen.getByTestId('chat.composer.error')).toHaveTextContent('Image upload failed. Try again.');
  expect(onCancelReply).not.toHaveBeenCalled();

  await act(async () => fireEvent.click(sendButton()));
  expect(field()).toHaveValue('');
  expect(screen.queryByTestId('chat.composer.error')).toBeNull();
  expect(onCancelReply).toHaveBeenCalledTimes(1);
});

test('what is written while a message is sent stays for the next one', async () => {
  const { onSend } = await showComposer();
  let take: (isTaken: boolean) => void = () => undefined;
  const sendSlowly = async () => {
    onSend.mockReturnValueOnce(new Promise((resolve) => (take = resolve)));
    await act(async () => fireEvent.click(sendButton()));
  };
  type('hello');
  await sendSlowly();
  // Android closes the keyboard of a field that can't be edited.
  expect(field()).not.toHaveAttribute('readonly');
  type('hello again');
  await act(async () => take(true));
  expect(field()).toHaveValue(' again');

  await sendSlowly();
  type('Something else');
  await act(async () => take(true));
  expect(field()).toHaveValue('Something else');

  await sendSlowly();
  type('Something else, longer');
  await act(async () => take(false));
  expect(field()).toHaveValue('Something else, longer');
});

test('a message waits for its photo, unless the photo is given up', async () => {
  const { onSend } = await showComposer('support:user:7');
  const photo = { dataUrl: 'data:', previewUri: 'file:///a.jpg', width: 4, height: 3, byteSize: 9 };
  const ready: ((picked: typeof photo) => void)[] = [];
  jest
    .mocked(pickCompressedSupportImage)
    .mockImplementation(() => new Promise((resolve) => ready.push(resolve)));
  const attach = () => fireEvent.click(screen.getByTestId('chat.composer.attach'));

  type('Look');
  attach();
  fireEvent.click(sendButton());
  expect(onSend).not.toHaveBeenCalled();
  fireEvent.click(screen.getByTestId('chat.composer.preparing.remove'));
  await act(async () => ready[0]?.(photo));
  expect(screen.queryByTestId('chat.composer.image')).toBeNull();

  attach();
  await act(async () => ready[1]?.(photo));
  await act(async () => fireEvent.click(sendButton()));
  expect(onSend.mock.calls).toEqual([[expect.objectContaining({ body: 'Look', image: photo })]]);
});

test.each([
  ['its top edge', { screenY: 500, height: 250 }, 266],
  ['its height, when no edge is told', { screenY: 0, height: 300 }, 266],
  ['its height, when the edge lies below', { screenY: 800, height: 20 }, 0],
])('the composer rises to the keyboard by %s', (_by, keyboard, lift) => {
  expect(liftOver(keyboardOverlap(keyboard, 800), 34)).toBe(lift);
});
