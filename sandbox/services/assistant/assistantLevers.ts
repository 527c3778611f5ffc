/*
 * Gives the person at the controls four levers that write to the steering object shared with the
 * assistant, so a change takes effect without a restart.
 */
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { ASSISTANT_MISHAPS, assistantSteering } from './steering.ts';

/** Levers that disturb the assistant. */
export function assistantLevers(sandbox: Sandbox): void {
  // Fetched once and kept by all the levers below, so they must change its fields and never
  // replace the object.
  const steering = assistantSteering(sandbox);

  addLever(sandbox, {
    path: '/assistant/mishaps',
    name: 'Disturb the assistant',
    about: 'Something goes wrong with the next answer, whoever asks.',
    fields: { mishap: field.oneOf('What happens', ASSISTANT_MISHAPS) },
    run({ mishap }) {
      // Added behind those already waiting, so one mishap can be queued several times.
      steering.mishaps.push(mishap);
      return { message: `Waiting: ${steering.mishaps.join(', ')}.` };
    },
  });
  addLever(sandbox, {
    path: '/assistant/mishaps',
    method: 'DELETE',
    name: 'Leave the assistant alone',
    about: 'Takes back every mishap that is still waiting.',
    fields: {},
    run() {
      // A new list is set on the steering object; whoever reads it must go through
      // steering.mishaps each time.
      steering.mishaps = [];
      return { message: 'No mishap is waiting.' };
    },
  });
  addLever(sandbox, {
    path: '/assistant/switch',
    name: 'Switch the assistant',
    about: 'While it is off, nobody gets a session. Conversations that are open go on.',
    fields: { on: field.yesOrNo('On') },
    run({ on }) {
      // Stored the other way round: on false becomes isOff true.
      steering.isOff = !on;
      return { message: `The assistant is ${on ? 'on' : 'off'}.` };
    },
  });
  addLever(sandbox, {
    path: '/assistant/pace',
    name: 'Set how fast the assistant talks',
    about: 'Two words come after each pause. 50 ms is usual.',
    fields: { pauseMs: field.number('Pause in ms', { example: '50' }) },
    run({ pauseMs }) {
      steering.pauseMs = pauseMs;
      return { message: `The assistant pauses ${pauseMs} ms between two pieces.` };
    },
  });
}
