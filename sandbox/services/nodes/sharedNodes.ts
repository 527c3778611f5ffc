import type { Context } from 'hono';
import { isRecord, type UnknownRecord } from '../../../src/core/records.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { readFromPast } from '../../world/chains/lag.ts';
import { isSaidOtherwise } from '../../world/forms.ts';

/**
 * Public nodes are shared: they refuse whoever asks too much, and behind one address stand several, of which some hear
 * later of a transaction. Tests of single pieces ask nodes that nobody else uses.
 */
export const sharedNodes = defineState(() => ({ areInUse: false, asked: new Map<string, number>() }));

/** Each question that is refused at all is refused once in so many times, beginning with the first. */
const REFUSED_IN = 10;
const SENDS = /^(eth_)?send/;

/** Answers one request, or several at once. */
export async function answerAsNode(
  sandbox: Sandbox,
  c: Context,
  answer: (request: unknown) => UnknownRecord,
): Promise<Response> {
  const body: unknown = await c.req.json().catch(() => undefined);
  if (Array.isArray(body)) return c.json(body.map(answer));
  const { areInUse, asked } = sharedNodes(sandbox);
  if (!areInUse || !isRecord(body) || SENDS.test(String(body.method))) return c.json(answer(body));

  const question = JSON.stringify([c.req.path, body.method, body.params]);
  const times = asked.get(question) ?? 0;
  asked.set(question, times + 1);
  if (times % REFUSED_IN === 0 && isSaidOtherwise(question, 'refusal')) return refuse(question, body.id);
  return c.json(isSaidOtherwise(question, 'lag') ? readFromPast(sandbox, () => answer(body)) : answer(body));
}

/** The node says so itself, or the gateway before it in its own way. */
function refuse(question: string, id: unknown): Response {
  const status = 429;
  if (question.length % 3 === 0) return new Response('Too Many Requests', { status });
  if (question.length % 3 === 1) {
    const headers = { 'content-type': 'text/html' };
    return new Response('<html><h1>429 Too Many Requests</h1></html>', { status, headers });
  }
  const error = { code: -32005, message: 'rate limit exceeded' };
  return Response.json({ jsonrpc: '2.0', id, error }, { status });
}
