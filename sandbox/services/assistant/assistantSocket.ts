import { randomUUID } from 'node:crypto';
import type { Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../../world/forms.ts';
import { type Conversation, type Listener, numbered, say, takeTicket } from './conversations.ts';
import { type ClientFrame, readFrame } from './frames.ts';
import { beginTurn, cancelTurn } from './turns.ts';

export const ASSISTANT_SOCKET = '/api/v1/predictions/assistant/ws';
const PROTOCOL = 'nuvra-assistant-v1';
const TICKET = 'nuvra-ticket.';
const REFUSED = 4001;

/** The conversation that the two subprotocols open. */
function openedBy(sandbox: Sandbox, protocols: unknown): Conversation | undefined {
  const [protocol, ticket = '', ...others] = String(protocols).split(/, */);
  if (protocol !== PROTOCOL || !ticket.startsWith(TICKET) || others.length > 0) return undefined;
  return takeTicket(sandbox, ticket.slice(TICKET.length));
}

/** One conversation for each socket. Its ticket travels as the second subprotocol. */
export function assistantSocket(sandbox: Sandbox): void {
  sandbox.onSocket(ASSISTANT_SOCKET, ({ socket, headers }) => {
    const conversation = openedBy(sandbox, headers['sec-websocket-protocol']);
    if (!conversation) {
      socket.close(REFUSED, 'Ask for a new ticket');
      return;
    }
    const listener: Listener = {
      hear(text) {
        if (socket.readyState === socket.OPEN) socket.send(text);
      },
      cut: () => socket.terminate(),
    };
    socket.on('close', () => conversation.listeners.delete(listener));

    // The same event opens and closes what is repeated for somebody who comes back. Before they have said whether
    // they do, nothing new is told: it would overtake what they missed.
    const readyId = randomUUID();
    const tellReady = () =>
      listener.hear(JSON.stringify(numbered(sandbox, conversation, { type: 'session.ready' }, readyId)));
    tellReady();

    const origin = `http://${headers.host}`;
    const answer = (frame: ClientFrame) => {
      switch (frame.type) {
        case 'stream.resume':
          // The sandbox may have been started anew since. Lower numbers would not be heard any more.
          conversation.lastSequence = Math.max(conversation.lastSequence, frame.afterSequence);
          for (const event of conversation.said)
            if (event.sequence > frame.afterSequence) listener.hear(JSON.stringify(event));
          tellReady();
          break;
        case 'turn.create':
          beginTurn(sandbox, conversation, frame, origin);
          break;
        case 'turn.cancel':
          cancelTurn(sandbox, conversation, frame.turnId);
          break;
        case 'context.sync':
          conversation.checkpoint = frame.checkpoint;
          break;
        case 'ping':
          // Some servers leave that to the network.
          if (!isSaidOtherwise(conversation.id, 'pong')) socket.send('pong');
      }
    };
    socket.on('message', (data) => {
      const frame = readFrame(String(data));
      if (frame?.type !== 'stream.resume') conversation.listeners.add(listener);
      if (frame?.conversationId === conversation.id) answer(frame);
      else {
        const message = 'The assistant did not understand the app. Please try again.';
        say(sandbox, conversation, { type: 'session.error', code: 'INVALID_FRAME', message });
      }
      conversation.listeners.add(listener);
    });
  });
}
