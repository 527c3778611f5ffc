import { defineState, type Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../../world/forms.ts';
import { hashText } from '../../world/noise.ts';

/** Nodes that have refused a read. */
const refused = defineState(() => new Set<string>());

/** A read of a coin's balance, or of a token's. */
const BALANCE = /eth_getBalance|"0x70a08231/;

const REFUSALS: readonly (readonly [type: string, text: string])[] = [
  ['application/json', '{"jsonrpc":"2.0","id":null,"error":{"code":-32005,"message":"limit exceeded"}}'],
  ['text/plain', 'Too Many Requests'],
  ['text/html', '<html><body><h1>429 Too Many Requests</h1></body></html>'],
];

/** Public nodes limit how much they are asked. These refuse the first read of a balance; the next one succeeds. */
export function refuseOverLimit(sandbox: Sandbox, node: string, question: unknown): Response | undefined {
  if (!isSaidOtherwise(node, 'limit') || refused(sandbox).has(node)) return undefined;
  if (!BALANCE.test(JSON.stringify(question))) return undefined;
  refused(sandbox).add(node);
  const [type, text] = REFUSALS[hashText(node) % REFUSALS.length] ?? [];
  return new Response(text, { status: 429, headers: { 'content-type': type ?? '' } });
}
