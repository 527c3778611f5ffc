/**
 * On Android a socket that is closed while it is still connecting opens all the same, and stays open with nobody
 * listening. This one closes then, and fires no event.
 */
export function closeWhileConnecting(Socket: typeof WebSocket): typeof WebSocket {
  return class extends Socket {
    private isGivenUp = false;

    constructor(...address: ConstructorParameters<typeof WebSocket>) {
      super(...address);
      // Added first, so that it runs before every other listener.
      this.addEventListener('open', (event) => {
        if (!this.isGivenUp) return;
        event.stopImmediatePropagation();
        super.close();
      });
    }

    override close(code?: number, reason?: string): void {
      if (this.readyState === Socket.CONNECTING) this.isGivenUp = true;
      super.close(code, reason);
    }
  };
}
