/*
 * Starts the sandbox on SANDBOX_PORT, or on 8787 without it, marks the shared nodes as in use, and
 * stops the server before exiting on SIGINT or SIGTERM.
 */
import { startSandbox } from './server.ts';
import { sharedNodes } from './services/nodes/sharedNodes.ts';

const port = Number(process.env.SANDBOX_PORT ?? 8787);
const running = await startSandbox(port, {
  appOrigin: process.env.SANDBOX_APP_ORIGIN,
  tell: (line) => console.log(`[sandbox] ${line}`),
});
sharedNodes(running.sandbox).areInUse = true;
console.log(`[sandbox] listening on ${running.origin}`);
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void running.stop().then(() => process.exit(0)));
}
