/**
 * On Android a socket that is closed while it is still connecting opens all the same, and stays open with nobody to
 * hear it. This one closes then, without a word to its owner.
 */
export function closeWhileConnecting(Socket: typeof WebSocket): typeof WebSocket {
  return class extends Socket {
    private isGivenUp = false;

    constructor(...address: ConstructorParameters<typeof WebSocket>) {
      super(...address);
      // The first to listen, so that nobody hears of it before.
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
