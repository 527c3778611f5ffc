/*
 * Registers the levers that disturb traffic: failing requests, answers that lag behind changes,
 * and cut sockets. Each lever describes its fields for the page and has a run function that
 * changes the sandbox and returns the message to show. The levers keep no state here; faults, lag
 * and sockets all belong to the sandbox.
 */
import { Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';

function readPattern(text: string): RegExp {
  // RegExp throws a SyntaxError on a bad pattern, which becomes a 400 that names the field.
  try {
    return new RegExp(text);
  } catch {
    throw new Refusal(400, 'INVALID_REQUEST', 'Pattern must be a regular expression.');
  }
}

/** The fixed start of every address that is served. */
function servedPaths(sandbox: Sandbox): string[] {
  const starts = sandbox.app.routes.map(({ path }) => path.replace(/\/[:*].*/, ''));
  // Routes often share a start, so the Set removes repeats. The sandbox's own addresses are not
  // suggested.
  return [...new Set(starts)].filter((path) => path.length > 1 && !path.startsWith('/sandbox')).sort();
}

/** Levers that make the network and the services misbehave. */
export function faultLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/faults',
    name: 'Make requests fail',
    about:
      'The next requests to a path never arrive, get an error, come late, have their token refused, or lose their answer after the work is done.',
    fields: {
      kind: field.oneOf('Fault', ['error', 'late', 'refuse-token', 'lose-answer', 'unreachable']),
      path: field.optional(
        field.text('Path starts with', {
          example: '/api/v1/events',
          // A function, so the routes are read when the page is drawn and not now, when some may
          // still be unregistered.
          suggestions: () => servedPaths(sandbox),
        }),
      ),
      pattern: field.optional(field.text('Or matches pattern', { example: '/orders/[^/]+$' })),
      method: field.optional(field.text('Method', { example: 'any' })),
      times: field.optional(field.number('Times', { example: '1' })),
      status: field.optional(field.number('Status of the error', { example: '500' })),
      body: field.optional(field.json('Body of the error', { example: '{"error": "Down"}' })),
      delayMs: field.optional(field.number('Late by (ms)', { example: '1000' })),
    },
    run({ pattern, path: start, ...fault }) {
      // A pattern wins over a path when both are given. The path is taken out of the rest as
      // start, so that the fault holds either a RegExp or a plain prefix under the one name.
      const path = pattern ? readPattern(pattern) : start;
      if (!path) throw new Refusal(400, 'INVALID_REQUEST', 'A path or a pattern must be given.');
      sandbox.faults.add({ ...fault, path });
      return { message: `Waiting for requests to ${path}.` };
    },
  });

  addLever(sandbox, {
    path: '/copies',
    name: 'Let answers hear late of changes',
    about: 'For so long after a change, the backend answers questions as it did before it.',
    fields: { lagMs: field.number('Behind by (ms)', { example: '3000' }) },
    run({ lagMs }) {
      // This is a lasting setting, not a fault that gets used up, and the lever that clears the
      // faults does not reset it.
      sandbox.copies.lagMs = lagMs;
      return { message: `Answers are ${lagMs} ms behind.` };
    },
  });

  // Shares its path with the lever that adds faults; the method tells them apart.
  addLever(sandbox, {
    path: '/faults',
    method: 'DELETE',
    name: 'Let requests through',
    about: 'Takes back every fault that is still waiting.',
    fields: {},
    run() {
      sandbox.faults.clear();
      return { message: 'No fault is waiting.' };
    },
  });

  addLever(sandbox, {
    path: '/sockets/cut',
    name: 'Cut the sockets',
    about: 'Drops every open socket, as a lost network does. The app connects again by itself.',
    fields: {},
    run() {
      sandbox.cutSockets();
      return { message: 'Every socket is cut.' };
    },
  });
}
