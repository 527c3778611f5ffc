/** A test that prints an error or a warning fails, unless it says here that it means to. */
import { format } from 'node:util';

const printed: string[] = [];
const unexpected: string[] = [];
let allowed: RegExp[] = [];
let expected: RegExp[] = [];

/** This test must print an error or a warning like this. Say it before it is printed. */
export function expectConsole(pattern: RegExp): void {
  expected.push(pattern);
  allowConsole(pattern);
}

/** This test may print errors or warnings like this. */
export function allowConsole(pattern: RegExp): void {
  allowed.push(pattern);
}

/** For the set-up file. */
export function guardConsole(): void {
  for (const level of ['error', 'warn'] as const) {
    console[level] = (...parts: unknown[]) => {
      const text = format(...parts);
      printed.push(text);
      if (allowed.some((pattern) => pattern.test(text))) return;
      unexpected.push(new Error(`Unexpected console.${level}: ${text}`).stack ?? text);
    };
  }
  // Forgotten only now, so that what a test allows also holds while it is cleaned up.
  beforeEach(() => {
    allowed = [];
    printed.length = 0;
  });
  afterEach(check);
  afterAll(check);
}

function check(): void {
  const missing = expected.filter((pattern) => !printed.some((text) => pattern.test(text)));
  expected = [];
  const faults = [
    ...unexpected.splice(0),
    ...missing.map((pattern) => `Nothing like ${pattern} was printed`),
  ];
  if (faults.length > 0) throw new Error(`${faults.join('\n\n')}\n\nMend the cause, or see jest/console.ts.`);
}
