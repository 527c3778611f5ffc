/*
 * Sets up chat on one sandbox by calling each part once: request routes, the socket, timed work
 * and the levers. The parts get nothing but the sandbox, and what they share, such as listeners
 * and steering, is looked up through it.
 */
import type { Sandbox } from '../../sandbox.ts';
import { chatLevers } from './chatLevers.ts';
import { chatSocket } from './chatSocket.ts';
import { chatter } from './crowd/chatter.ts';
import { viewerCounts } from './listeners.ts';
import { messageRoutes } from './messageRoutes.ts';
import { roomRoutes } from './roomRoutes.ts';
import { supportDesk } from './supportDesk.ts';
import { traderTalk } from './traderTalk.ts';

/** Everything that is said in rooms: by request and over the socket. */
export function chat(sandbox: Sandbox): void {
  traderTalk(sandbox);
  roomRoutes(sandbox);
  messageRoutes(sandbox);
  supportDesk(sandbox);
  chatSocket(sandbox);
  viewerCounts(sandbox);
  chatter(sandbox);
  chatLevers(sandbox);
}
