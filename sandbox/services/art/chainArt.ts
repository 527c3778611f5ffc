import { readFile } from 'node:fs/promises';
import type { Sandbox } from '../../sandbox.ts';

/** The artwork CDN's pictures of chains that the app does not bring along. */
export function chainArt(sandbox: Sandbox): void {
  sandbox.app.get('/chains/:file{[a-z]+\\.png}', async (c) => {
    // The sandbox is started from the project's root, like the app.
    const picture = await readFile(`assets/images/chains/${c.req.param('file')}`).catch(() => undefined);
    if (!picture) return c.notFound();
    return c.body(new Uint8Array(picture), 200, {
      'content-type': 'image/png',
      'cache-control': 'public, max-age=86400',
      'cross-origin-resource-policy': 'cross-origin',
    });
  });
}
