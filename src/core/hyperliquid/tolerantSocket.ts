/** Some engines refuse to dispatch an event that another library built. This socket drops such an event. */
export function tolerateForeignEvents(Socket: typeof WebSocket): typeof WebSocket {
  return class extends Socket {
    override dispatchEvent(event: Event): boolean {
      try {
        return super.dispatchEvent(event);
      } catch (error) {
        if (error instanceof TypeError && error.message.includes("not of type 'Event'")) return true;
        throw error;
      }
    }
  };
}
