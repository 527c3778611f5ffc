import type { Context, Next } from 'hono';

/** The backend reads from copies of its data, which may hear of a change seconds later. */
export interface Copies {
  /** How far they are behind; 0 unless a test or a person asks for more. */
  lagMs: number;
  /** Answers a request. For so long after a change, people read what they have read before it. */
  answer(c: Context, next: Next): Promise<void>;
}

export function createCopies(now: () => number): Copies {
  /** The last answer to each question of each person, and when it was given. */
  const answers = new Map<string, { answer: Response; at: number }>();
  const changes: number[] = [];
  return {
    lagMs: 0,
    async answer(c, next) {
      const { method, path, url } = c.req;
      if (this.lagMs === 0 || !path.startsWith('/api/')) return next();
      const question = `${c.req.header('authorization')} ${url}`;
      const earlier = answers.get(question);
      // However many changes follow, a copy hears of each in its time.
      const changedAt = changes.find((at) => earlier && at >= earlier.at);
      const isBehind = changedAt !== undefined && now() - changedAt < this.lagMs;
      if (method === 'GET' && earlier && isBehind) {
        c.res = earlier.answer.clone();
        return;
      }
      await next();
      if (method !== 'GET') changes.push(now());
      else if (c.res.ok) answers.set(question, { answer: c.res.clone(), at: now() });
    },
  };
}
