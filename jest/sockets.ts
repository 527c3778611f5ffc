/** Where a build without settings looks for its backend. A sandbox of `npm start` may be listening there. */
const BACKEND = 'ws://localhost:8787';

const RealSocket = globalThis.WebSocket;
let sandboxAddress: string | undefined;

/** A socket that is still connecting when the test ends. */
class UnansweredSocket extends EventTarget {
  readyState: number = RealSocket.CONNECTING;
  send() {}
  close() {
    this.readyState = RealSocket.CLOSED;
  }
}

globalThis.WebSocket = new Proxy(RealSocket, {
  construct(Socket, [url, ...rest]: ConstructorParameters<typeof WebSocket>) {
    const address = String(url);
    if (!address.startsWith(BACKEND)) return new Socket(url, ...rest);
    if (!sandboxAddress) return new UnansweredSocket();
    return new Socket(address.replace(BACKEND, sandboxAddress), ...rest);
  },
});

/** Sockets that the app opens to its backend end at this origin, until the returned function is called. */
export function plugInSockets(origin: string): () => void {
  sandboxAddress = origin.replace('http', 'ws');
  return () => {
    sandboxAddress = undefined;
  };
}
