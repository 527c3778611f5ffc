import type { WebSocket } from 'ws';
import { isRecord, type UnknownRecord } from '../../../src/core/records.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Commitment, commitmentOf, slotNow, solanaState } from '../../world/chains/solana/chain.ts';

interface Subscription {
  id: number;
  socket: WebSocket;
  signature: string;
  commitment: Commitment;
}

const subscriptions = defineState(() => ({ open: new Map<number, Subscription>(), lastId: 0 }));

const RANK: Record<Commitment, number> = { processed: 0, confirmed: 1, finalized: 2 };

/** People wait for their transactions on a socket: each subscription is notified once, of the result. */
export function serveSubscriptions(sandbox: Sandbox): void {
  sandbox.onSocket('/rpc/solana', ({ socket }) => {
    const { open } = subscriptions(sandbox);
    socket.on('close', () => {
      for (const { id, socket: other } of open.values()) if (other === socket) open.delete(id);
    });
    socket.on('message', (text) => answer(sandbox, socket, JSON.parse(String(text))));
  });
  sandbox.onTick(50, () => notify(sandbox));
}

function answer(sandbox: Sandbox, socket: WebSocket, { id, method, params }: UnknownRecord): void {
  const state = subscriptions(sandbox);
  const [first, options] = Array.isArray(params) ? params : [];
  const reply = (outcome: object) => socket.send(JSON.stringify({ jsonrpc: '2.0', id, ...outcome }));
  if (method === 'signatureSubscribe') {
    state.lastId += 1;
    const commitment = readCommitment(options);
    state.open.set(state.lastId, { id: state.lastId, socket, signature: String(first), commitment });
    reply({ result: state.lastId });
  } else if (method === 'signatureUnsubscribe') {
    reply({ result: state.open.delete(Number(first)) });
  } else if (id !== undefined) {
    reply({ error: { code: -32601, message: 'Method not found' } });
  }
}

function readCommitment(options: unknown): Commitment {
  const { commitment } = isRecord(options) ? options : {};
  return commitment === 'processed' || commitment === 'confirmed' ? commitment : 'finalized';
}

/** Tells each subscriber as soon as the transaction is as certain as they asked for. */
function notify(sandbox: Sandbox): void {
  const { open } = subscriptions(sandbox);
  for (const { id, socket, signature, commitment } of open.values()) {
    const landed = solanaState(sandbox).landed.get(signature);
    if (!landed || RANK[commitmentOf(sandbox, landed)] < RANK[commitment]) continue;
    open.delete(id);
    const result = { context: { slot: slotNow(sandbox) }, value: { err: landed.error } };
    const params = { result, subscription: id };
    socket.send(JSON.stringify({ jsonrpc: '2.0', method: 'signatureNotification', params }));
  }
}
