/*
 * Opens the assistant over HTTP and sets up the rest of it. A session request checks the caller,
 * finds the conversation and returns a ticket, which the socket then takes in exchange for that
 * conversation. Answers are not told by the request or the socket but by speak, which runs on the
 * sandbox's tick.
 */
import * as v from 'valibot';
import { backend, bodyOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { assistantLevers } from './assistantLevers.ts';
import { ASSISTANT_SOCKET, assistantSocket } from './assistantSocket.ts';
import { conversationOf, issueTicket } from './conversations.ts';
import { limitsFor, SessionRequest } from './frames.ts';
import { assistantSteering } from './steering.ts';
import { speak } from './turns.ts';

/** "Ask Nuvra": answers out of this world's own figures, by a script. No language model is asked. */
export function assistant(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post('/v1/predictions/assistant/session', async (c) => {
      const person = requireCaller(sandbox, c);
      // Comes after the caller is known and before the body is read, so a bad request also hears
      // that the assistant is off.
      if (assistantSteering(sandbox).isOff) {
        throw new Refusal(403, 'FEATURE_DISABLED', 'Ask Nuvra is not available for this account.');
      }
      const request = v.safeParse(SessionRequest, await bodyOf(c));
      if (!request.success) {
        throw new Refusal(400, 'INVALID_REQUEST', 'Protocol version 1 and a conversationId are required.');
      }
      const conversation = conversationOf(sandbox, person, request.output.conversationId);
      // Replacing the first "http" turns http into ws and https into wss, so the socket keeps the
      // host and the security of the request.
      const { origin } = new URL(c.req.url);
      return c.json({
        protocolVersion: 1,
        ticket: issueTicket(sandbox, conversation),
        websocketUrl: `${origin.replace('http', 'ws')}${ASSISTANT_SOCKET}`,
        limits: limitsFor(person),
        capabilities: {},
      });
    });
  });
  assistantSocket(sandbox);
  sandbox.onTick(50, () => speak(sandbox));
  assistantLevers(sandbox);
}
