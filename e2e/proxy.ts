import { createServer, request as forward } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { serveBuild } from './serve.ts';

/** The addresses that every test's browser sees, as under `npm start`. Nothing of the tests listens on them. */
export const APP = 'http://localhost:8081';
export const BACKEND = 'http://localhost:8787';

/**
 * The whole network of one test's browser, on a free port: the build at `APP`, the test's own sandbox at `BACKEND`, and
 * nothing else. So one build serves every test, though its backend's address is baked in.
 */
export async function startProxy(build: string, sandboxOrigin: string) {
  const port = Number(new URL(sandboxOrigin).port);
  const server = createServer((request, response) => {
    const { origin, protocol, host, pathname, search } = new URL(request.url ?? '/', APP);
    if (origin === APP) return serveBuild(build, request, response);
    // A browser sends a request again when the line just goes dead. After rubbish it gives up, as a lost answer needs.
    const hangUp = () => request.socket.end('No answer\r\n\r\n');
    // The sandbox also plays hosts of their own, such as coinbase.localhost.
    if (protocol !== 'http:' || !`.${host}`.endsWith(`.${new URL(BACKEND).host}`)) return hangUp();
    const { method, headers } = request;
    const asked = forward({ port, method, headers, path: pathname + search, agent: false }, (answer) => {
      response.writeHead(answer.statusCode ?? 502, answer.headers);
      answer.on('error', () => response.destroy()).pipe(response);
    });
    response.on('close', () => asked.destroy());
    request.pipe(asked.on('error', hangUp));
  });
  // Sockets come through a tunnel.
  server.on('connect', ({ url }, browser) => {
    if (url !== new URL(BACKEND).host) return browser.destroy();
    const backend = connect(port, 'localhost');
    const cut = () => {
      browser.destroy();
      backend.destroy();
    };
    browser.on('error', cut).write('HTTP/1.1 200 Connection established\r\n\r\n');
    browser.pipe(backend.on('error', cut)).pipe(browser);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    stop() {
      server.close();
      server.closeAllConnections();
    },
  };
}
