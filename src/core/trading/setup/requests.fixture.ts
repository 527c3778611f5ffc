/** For tests, once the sandbox is connected: what the app asks of it, and a way to keep answers back. */
export function watchRequests() {
  const send = globalThis.fetch;
  const asked: string[] = [];
  const holds = new Set<{ ending: string; arrive(): void; released: Promise<void> }>();
  globalThis.fetch = async (input, init) => {
    const { pathname } = new URL(input instanceof Request ? input.url : String(input));
    const request = `${init?.method ?? 'GET'} ${pathname}`;
    asked.push(request);
    const hold = [...holds].find(({ ending }) => request.endsWith(ending));
    if (hold) holds.delete(hold);
    const answer = await send(input, init);
    hold?.arrive();
    await hold?.released;
    return answer;
  };
  return {
    /** How many requests ("POST /api/user") have ended like this. */
    count: (ending: string) => asked.filter((request) => request.endsWith(ending)).length,
    /** The next such request is worked on, but its answer waits for `release`. */
    hold(ending: string) {
      let arrive = () => {};
      let release = () => {};
      const arrived = new Promise<void>((resolve) => {
        arrive = resolve;
      });
      const released = new Promise<void>((resolve) => {
        release = resolve;
      });
      holds.add({ ending, arrive, released });
      return { arrived, release };
    },
  };
}
