import { randomBytes, randomUUID } from '@/platform/crypto';

/** Names one publication: sent again under the same key, it is still one post. */
export function createPublicationKey(): string {
  try {
    const id = randomUUID();
    if (id) return id;
  } catch {
    // Browsers have no such generator on a page that came without TLS.
  }
  const digits = Array.from(randomBytes(32), (byte) => byte % 16);
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = digits.pop() ?? 0;
    return (place === 'x' ? digit : 8 + (digit % 4)).toString(16);
  });
}
