import { test as base, expect, type Page } from '@playwright/test';

const sandbox = `http://localhost:${process.env.SANDBOX_PORT ?? '8797'}`;

export interface SandboxLevers {
  /** The lines told at the terminal, one-time codes among them. */
  told(): Promise<string[]>;
  misbehave(fault: Record<string, unknown>): Promise<void>;
  behave(): Promise<void>;
  cutSockets(): Promise<void>;
}

/** A browser page whose console must stay free of errors, and the sandbox's levers. */
export const test = base.extend<{ sandbox: SandboxLevers; quietConsole: { allow(pattern: RegExp): void } }>({
  sandbox: async ({ page: _page }, use) => {
    const send = async (method: string, path: string, body?: unknown) => {
      await fetch(`${sandbox}${path}`, {
        method,
        body: body === undefined ? undefined : JSON.stringify(body),
      });
    };
    await use({
      told: async () => (await fetch(`${sandbox}/sandbox/told`)).json() as Promise<string[]>,
      misbehave: (fault) => send('POST', '/sandbox/faults', fault),
      behave: () => send('DELETE', '/sandbox/faults'),
      cutSockets: () => send('POST', '/sandbox/sockets/cut'),
    });
    await send('DELETE', '/sandbox/faults');
  },
  quietConsole: [
    async ({ page }, use) => {
      const errors: string[] = [];
      const allowed: RegExp[] = [];
      page.on('console', (message) => {
        if (message.type() === 'error') errors.push(message.text());
      });
      page.on('pageerror', (error) => errors.push(String(error)));
      await use({ allow: (pattern) => allowed.push(pattern) });
      expect(errors.filter((text) => !allowed.some((pattern) => pattern.test(text)))).toEqual([]);
    },
    { auto: true },
  ],
});

/** Waits until nothing of the start-up stands over the first screen. */
export async function openApp(page: Page, path = '/') {
  await page.goto(path);
  await page.getByTestId('app.root').waitFor();
  await expect(page.getByTestId('app.splash')).toHaveCount(0);
}

export { expect };
