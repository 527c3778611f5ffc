import type { Sandbox } from '../../sandbox.ts';
import { EXPORTED_KEY } from '../../world/venue/linkedAccounts.ts';

/** The venue's own page, where people who signed up with an email address or a social login get their key. */
export function keyExport(sandbox: Sandbox): void {
  sandbox.app.get('/key-export', (c) =>
    c.html(`<!doctype html><meta name="viewport" content="width=device-width"><title>Export your key</title>
<style>body{font:17px/1.5 system-ui;margin:2rem auto;max-width:24rem;padding:0 1rem;color-scheme:light dark}code{overflow-wrap:anywhere}button{font:inherit;width:100%;padding:.9rem;margin-top:.6rem}</style>
<h1>Your private key</h1><p>It owns a test account with $60 and is worth nothing anywhere else.</p>
<p><code>${EXPORTED_KEY}</code></p>
<button onclick="navigator.clipboard.writeText('${EXPORTED_KEY}').then(() => { this.textContent = 'Copied. Close this page.' })">Copy</button>`),
  );
}
