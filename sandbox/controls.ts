/*
 * Gives people and browser tests a page and a few routes to watch the sandbox and disturb it: read
 * what was told, add or clear faults, cut the sockets. The handlers act on the sandbox directly
 * and keep nothing themselves.
 */
import type { Fault } from './faults.ts';
import type { Sandbox } from './sandbox.ts';

/** The sandbox's own page and its levers, for people and browser tests. Not part of any real service. */
export function controls(sandbox: Sandbox): void {
  const { app, faults } = sandbox;
  // Shows the last ten messages. "&" is replaced before "<", or the "&" of a fresh "&lt;" would be
  // escaped again.
  app.get('/', (c) =>
    c.html(`<!doctype html><meta name="viewport" content="width=device-width"><title>Nuvra sandbox</title>
<style>body{font:16px/1.5 system-ui;max-width:40rem;margin:3rem auto;padding:0 1rem;color-scheme:light dark}code{font-size:.9em}</style>
<h1>Nuvra sandbox</h1>
<p>This is the app's outside world on your machine: backend, wallet service, chains and exchange. Nothing here is real money, and it forgets everything when it stops.</p>
<p>The app itself runs at the address that <code>npm start</code> printed.</p>
<p>Lately told: </p><pre>${sandbox.told.slice(-10).join('\n').replaceAll('&', '&amp;').replaceAll('<', '&lt;') || 'nothing yet'}</pre>`),
  );
  app.get('/sandbox/told', (c) => c.json(sandbox.told));
  // A path pattern travels as text: { "pattern": "^/api/v1/orders/[^/]+$" }.
  app.post('/sandbox/faults', async (c) => {
    // JSON cannot carry a RegExp, so a pattern is compiled here and replaces path; without one,
    // path stays the start of a path.
    const { pattern, ...fault } = (await c.req.json()) as Fault & { pattern?: string };
    faults.add(pattern ? { ...fault, path: new RegExp(pattern) } : fault);
    return c.json({ success: true });
  });
  app.delete('/sandbox/faults', (c) => {
    faults.clear();
    return c.json({ success: true });
  });
  app.post('/sandbox/sockets/cut', (c) => {
    sandbox.cutSockets();
    return c.json({ success: true });
  });
}
