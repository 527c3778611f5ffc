import type { Json } from '../../api.ts';
import { defineState, type Sandbox, type SocketConnection } from '../../sandbox.ts';
import { inOtherForms } from '../../world/forms.ts';

/** One app on the other end. */
interface LiveConnection {
  /** The sandbox's address as this app knows it, for pictures. */
  origin: string;
  send(message: Json & { type: string }): void;
  /** Runs twice a second while the socket is open. */
  onTick(work: () => void): void;
  onClose(work: () => void): void;
}

/** What a family of messages does for one connection: its answers to what the app sends, by type. */
export type LiveFamily = (
  sandbox: Sandbox,
  connection: LiveConnection,
) => Record<string, (message: Json) => void>;

/** What open connections do twice a second. */
const tickJobs = defineState((sandbox) => {
  const running = new Set<() => void>();
  sandbox.onTick(500, () => {
    for (const work of [...running]) work();
  });
  return running;
});

/** What the families need of a socket that has just been opened. */
export function connectionOver(
  sandbox: Sandbox,
  { socket, headers, url }: Pick<SocketConnection, 'socket' | 'headers' | 'url'>,
): LiveConnection {
  const closing: (() => void)[] = [];
  socket.on('close', () => {
    for (const work of closing) work();
  });
  return {
    origin: `http://${headers.host}`,
    send(message) {
      if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(inOtherForms(url.pathname, message)));
    },
    onTick(work) {
      tickJobs(sandbox).add(work);
      closing.push(() => tickJobs(sandbox).delete(work));
    },
    onClose: (work) => void closing.push(work),
  };
}
