import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';

/** Stands in for the phone's push service, which browsers don't have. A browser keeps its token. */
export function pushTokens(sandbox: Sandbox): void {
  sandbox.app.post('/sandbox/push-token', (c) => {
    const token = `BrowserPushToken[${digest('push', c.req.header('user-agent')).slice(0, 22)}]`;
    return c.json({ success: true, data: { token } });
  });
}
