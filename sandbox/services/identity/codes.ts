import { randomInt } from 'node:crypto';
import { defineState, type Sandbox } from '../../sandbox.ts';

const LIFETIME_MS = 10 * 60_000;
const ATTEMPTS = 5;

interface Code {
  digits: string;
  expiresAt: number;
  attemptsLeft: number;
}

const codes = defineState(() => new Map<string, Code>());

/** Sends a new code to an address: the terminal is the mailbox. */
export function sendCode(sandbox: Sandbox, email: string): void {
  const digits = String(randomInt(1_000_000)).padStart(6, '0');
  codes(sandbox).set(email, { digits, expiresAt: sandbox.now() + LIFETIME_MS, attemptsLeft: ATTEMPTS });
  sandbox.tell(`Sign-in code for ${email}: ${digits}`);
}

/** True once for the right code; a few wrong ones end it. */
export function redeemCode(sandbox: Sandbox, email: string, digits: string): boolean {
  const code = codes(sandbox).get(email);
  if (!code) return false;
  code.attemptsLeft -= 1;
  const right = code.digits === digits && code.expiresAt > sandbox.now();
  if (right || code.attemptsLeft <= 0) codes(sandbox).delete(email);
  return right;
}
