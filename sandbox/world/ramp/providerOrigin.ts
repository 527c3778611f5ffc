import type { Context } from 'hono';
import type { RampProvider } from './rampCatalogue.ts';

/** Each provider has an origin of its own: "http://moonpay.localhost:8787". */
export function providerOrigin(c: Context, provider: RampProvider): string {
  const { protocol, port } = new URL(c.req.url);
  return `${protocol}//${provider}.localhost${port && `:${port}`}`;
}
