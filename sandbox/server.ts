import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { WebSocketServer } from 'ws';
import { createSandbox, isLostAnswer, type Sandbox, type SandboxOptions } from './sandbox.ts';
import { services } from './services.ts';

export interface RunningSandbox {
  sandbox: Sandbox;
  /** "http://localhost:<port>" */
  origin: string;
  stop(): Promise<void>;
}

/** Puts the sandbox on a port: requests, sockets and the passing of time. Port 0 takes any free one. */
export async function startSandbox(port: number, options: SandboxOptions = {}): Promise<RunningSandbox> {
  const sandbox = createSandbox(services, options);
  const answer = getRequestListener(async (request, { outgoing }) => {
    const response = await sandbox.app.fetch(request);
    if (isLostAnswer(response)) outgoing.destroy();
    return response;
  });
  const server = createServer((request, response) => {
    // Node would name the machine's time. A test may have put this process's clock off.
    response.setHeader('Date', new Date(sandbox.now()).toUTCString());
    void answer(request, response);
  });
  // A test shares its process with the sandbox. After a long compile, the timer that closes an idle connection would
  // fire just as the next request goes out on it, and that request would be lost.
  server.keepAliveTimeout = 0;

  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, stream, head) => {
    const url = new URL(request.url ?? '/', 'http://localhost');
    if (sandbox.faults.take('GET', url.pathname, 'unreachable')) {
      stream.destroy();
      return;
    }
    sockets.handleUpgrade(request, stream, head, (socket) => {
      if (!sandbox.acceptSocket({ socket, url, headers: request.headers }))
        socket.close(1008, 'No such socket');
    });
  });

  const clock = setInterval(() => sandbox.tick(), 50);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, resolve);
  });
  return {
    sandbox,
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    async stop() {
      clearInterval(clock);
      sandbox.cutSockets();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}
