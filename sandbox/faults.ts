/**
 * How the outside world misbehaves when a test or a person asks for it:
 * - "lose-answer": the work is done, the answer never arrives
 * - "late": the answer comes after `delayMs`
 * - "refuse-token": 401, as for a token that has just been revoked
 * - "error": an answer with `status` and `body`, nothing done
 * - "unreachable": the request never arrives, and no socket can be opened
 */
export interface Fault {
  kind: 'lose-answer' | 'late' | 'refuse-token' | 'error' | 'unreachable';
  /** The start of a path ("/api/v1/orders"), or a pattern. */
  path: string | RegExp;
  method?: string;
  delayMs?: number;
  status?: number;
  body?: unknown;
  /** How many requests it strikes; 1 unless given. `Infinity` until removed. */
  times?: number;
}

export interface Faults {
  /** Returns a function that takes the fault back. */
  add(fault: Fault): () => void;
  clear(): void;
  /** The fault that strikes this request, counted down; with a `kind`, only one of that kind. */
  take(method: string, path: string, kind?: Fault['kind']): Fault | undefined;
}

export function createFaults(): Faults {
  let waiting: { fault: Fault; left: number }[] = [];
  return {
    add(fault) {
      const entry = { fault, left: fault.times ?? 1 };
      waiting.push(entry);
      return () => {
        waiting = waiting.filter((other) => other !== entry);
      };
    },
    clear() {
      waiting = [];
    },
    take(method, path, kind) {
      const entry = waiting.find(({ fault }) => {
        if (kind && fault.kind !== kind) return false;
        if (fault.method && fault.method.toUpperCase() !== method) return false;
        return typeof fault.path === 'string' ? path.startsWith(fault.path) : fault.path.test(path);
      });
      if (!entry) return undefined;
      entry.left -= 1;
      if (entry.left <= 0) waiting = waiting.filter((other) => other !== entry);
      return entry.fault;
    },
  };
}
