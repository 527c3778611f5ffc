import { type Alteration, EACH, HOWS, splitPath } from './fields';

/** All that can be wrong with an answer that has these fields. */
export function listAlterations(answer: string, fields: ReadonlyMap<string, boolean>): Alteration[] {
  return [...fields].flatMap(([key, isFilled]) => {
    const path = splitPath(key);
    const canBeMissing = path.length > 0 && path.at(-1) !== EACH;
    return HOWS.filter((how) => (how === 'is missing' ? canBeMissing : isFilled)).map((how) => ({
      answer,
      path,
      how,
    }));
  });
}

interface Place {
  own: Alteration[];
  inside: Map<string, Place>;
}

/**
 * Shares the alterations of one answer out among as few drawings as possible. No two in a drawing are in the same
 * record or one inside the other: a record that is left out for the first would hide the second.
 */
export function arrange(alterations: readonly Alteration[]): Alteration[][] {
  const whole: Place = { own: [], inside: new Map() };
  for (const alteration of alterations) {
    let place = whole;
    for (const step of ['answer', ...alteration.path].slice(0, -1)) {
      const next = place.inside.get(step) ?? { own: [], inside: new Map() };
      place.inside.set(step, next);
      place = next;
    }
    place.own.push(alteration);
  }
  const drawings: Alteration[][] = [];
  const share = ({ own, inside }: Place, from: number) => {
    for (const [index, alteration] of own.entries()) {
      drawings[from + index] ??= [];
      drawings[from + index]?.push(alteration);
    }
    for (const place of inside.values()) share(place, from + own.length);
  };
  share(whole, 0);
  return drawings;
}

/** Plans for different answers become one. */
export function merge(plans: readonly Alteration[][][]): Alteration[][] {
  const longest = Math.max(0, ...plans.map((plan) => plan.length));
  return Array.from({ length: longest }, (_, index) => plans.flatMap((plan) => plan[index] ?? []));
}
