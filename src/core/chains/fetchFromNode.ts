import { delay } from './delay';

const TOO_MANY_REQUESTS = 429;
/** How long a node is left alone each time that it has been asked too much. */
const PAUSES_MS = [300, 700, 1500];

/**
 * Nodes refuse whoever asks too much at once, and answer a moment later: then they are asked again. A transaction may be
 * handed over again, too, for it counts once.
 */
export async function fetchFromNode(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  for (const pause of PAUSES_MS) {
    const response = await fetch(input, init);
    if (response.status !== TOO_MANY_REQUESTS) return response;
    await delay(pause);
  }
  return fetch(input, init);
}
