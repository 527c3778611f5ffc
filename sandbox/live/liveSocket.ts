/*
 * Opens one WebSocket endpoint and splits its traffic among the feed families. Each connection
 * gets its own set of answers, looked up by the `type` of an incoming message. Repeating work of
 * all connections sits in one set per sandbox, which a single 500 ms tick runs through; closing a
 * socket takes its work out again.
 */
import type { Json } from '../backend/api.ts';
import { defineState, type Sandbox } from '../sandbox.ts';
import { commentFeed } from './commentFeed.ts';
import type { LiveConnection, LiveFamily } from './liveFamily.ts';
import { marketFeed } from './marketFeed.ts';
import { moneyFeed } from './moneyFeed.ts';
import { userFeed } from './userFeed.ts';

const families: readonly LiveFamily[] = [marketFeed, commentFeed, userFeed, moneyFeed];

const works = defineState(() => new Set<() => void>());

/** The one socket that all live data of the app shares. */
export function liveSocket(sandbox: Sandbox): void {
  sandbox.onTick(500, () => {
    // Runs over a copy, so work that is added or removed during a round does not change that
    // round.
    for (const work of [...works(sandbox)]) work();
  });
  sandbox.onSocket('/api/v1/ws', ({ socket }) => {
    const closing: (() => void)[] = [];
    const connection: LiveConnection = {
      send(message) {
        // A tick can still come while the socket is closing; its message is dropped.
        if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(message));
      },
      onTick(work) {
        works(sandbox).add(work);
        closing.push(() => works(sandbox).delete(work));
      },
      onClose: (work) => void closing.push(work),
    };
    socket.on('close', () => {
      for (const work of closing) work();
    });
    // Without a prototype, a type such as "constructor" finds no answer. If two families answer
    // the same type, the later one in `families` wins.
    const answers: Record<string, ((message: Json) => void) | undefined> = Object.assign(
      Object.create(null),
      ...families.map((family) => family(sandbox, connection)),
    );
    socket.on('message', (frame) => {
      const text = String(frame);
      if (text === 'PING') {
        socket.send('PONG');
        return;
      }
      const message = readMessage(text);
      answers[String(message?.type)]?.(message ?? {});
    });
  });
}

/** Anything but one JSON object is ignored. */
function readMessage(text: string): Json | undefined {
  try {
    const message: unknown = JSON.parse(text);
    return typeof message === 'object' && message !== null ? (message as Json) : undefined;
  } catch {
    return undefined;
  }
}
