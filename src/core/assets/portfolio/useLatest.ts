import { useCallback, useLayoutEffect, useState } from 'react';

/**
 * A reader of `value` that serves both kinds of caller. It is another function for every new value, so what is
 * memoised on it is drawn again; and one that was kept across a wait gives the newest value, not the one it was made
 * with. Every new value must be a new object.
 */
export function useLatest<Value extends object>(value: Value): () => Value {
  const [latest] = useState(createLatest<Value>);
  useLayoutEffect(() => latest.commit(value), [latest, value]);
  return useCallback(() => latest.since(value), [latest, value]);
}

function createLatest<Value extends object>() {
  const committed = new WeakSet<Value>();
  let newest: Value;
  return {
    commit(value: Value): void {
      committed.add(value);
      newest = value;
    },
    // A value that is still being rendered is newer than any committed one.
    since: (value: Value): Value => (committed.has(value) ? newest : value),
  };
}
