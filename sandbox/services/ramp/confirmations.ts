import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

const confirmations = defineState(() => ({ codes: new Map<string, string>(), confirmed: new Set<string>() }));

/** Sends a one-time code; the terminal and the sandbox's page show it. */
export function sendCode(sandbox: Sandbox, personId: string, purpose: string, to: string): void {
  const name = `${personId}/${purpose}`;
  const code = String(sandbox.chance(`code/${name}/${sandbox.now()}`).between(100_000, 999_999));
  confirmations(sandbox).codes.set(name, code);
  sandbox.tell(`Code for ${to} (${purpose}): ${code}`);
}

/** The right code counts once, and the purpose as confirmed from then on. */
export function confirmCode(sandbox: Sandbox, personId: string, purpose: string, code: unknown): void {
  const name = `${personId}/${purpose}`;
  const { codes, confirmed } = confirmations(sandbox);
  if (codes.get(name) !== code) throw new Refusal(400, 'INVALID_CODE', 'This code is not right.');
  codes.delete(name);
  confirmed.add(name);
}

export const isConfirmed = (sandbox: Sandbox, personId: string, purpose: string): boolean =>
  confirmations(sandbox).confirmed.has(`${personId}/${purpose}`);
