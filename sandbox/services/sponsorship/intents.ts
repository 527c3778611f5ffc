import type { Context } from 'hono';
import { createRepeats, idOf, notFound } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';

/** What people have asked to be sponsored, on one kind of chain. */
export function defineIntents<Intent extends { ownerId: string }>() {
  const intents = defineState(() => ({
    byId: new Map<string, Intent>(),
    creations: createRepeats<Intent>(),
  }));
  /** The caller's own intent, which the address names. */
  function intentOf(sandbox: Sandbox, c: Context): Intent {
    const person = requireCaller(sandbox, c);
    const intent = intents(sandbox).byId.get(idOf(c));
    if (intent?.ownerId !== person.id) throw notFound('This sponsorship');
    return intent;
  }
  return { intents, intentOf };
}
