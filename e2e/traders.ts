import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { withGaps } from '../sandbox/world/gaps.ts';
import { needRecord } from '../sandbox/world/traders/records.ts';
import { expect } from './app.ts';

/** "+$12.3K" as 12300. */
function readAmount(text: string): number {
  const [, sign, digits = '', unit = ''] = /^([+−-]?)\$([\d.,]+)([KM]?)$/.exec(text) ?? [];
  const size = Number(digits.replaceAll(',', '')) * ({ K: 1e3, M: 1e6 }[unit] ?? 1);
  return sign === '−' || sign === '-' ? -size : size;
}

/** All that was made, from what the wallet holds and held. Prices move a little while a page is read. */
export function expectMadeBy(sandbox: Sandbox, wallet: string, text: string): void {
  const { realizedUsd, unrealizedUsd } = needRecord(sandbox, wallet, undefined);
  const made = realizedUsd + unrealizedUsd;
  expect(Math.abs(readAmount(text) - made)).toBeLessThan(Math.abs(made) * 0.02 + 500);
}

/** Whether this is told of a wallet. Of some, the service leaves out what it makes or how it grows. */
export const isTold = (wallet: string, field: 'netProfitUsd' | 'capitalProfile'): boolean =>
  withGaps<Record<string, unknown>>({ [field]: true }, wallet, { [field]: undefined })[field] === true;

/** The app's own reads about traders that a page has sent, by address and path. */
export function noteReads(page: Page): string[] {
  const reads: string[] = [];
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url());
    if (request.method() !== 'OPTIONS' && /traders\/|polymarket/.test(pathname))
      reads.push(pathname + search);
  });
  return reads;
}

/** An address that no wallet has. */
export const NOBODY = `0x${'9'.repeat(40)}`;
