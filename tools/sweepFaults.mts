/**
 * Boils a flat list of faults down to a nested printout: by place, then by answer and field, then
 * by `part` and `lasts`. Each level groups only the faults of the group above it.
 */
interface Fault {
  page: string;
  who: string;
  answer: string;
  field: string;
  how: string;
  part: string;
  thrown: string;
  at: string;
  lasts: string;
}

/**
 * The largest group comes first. Groups of equal size keep the order in which their keys first
 * appeared, because the sort is stable.
 */
function group(faults: readonly Fault[], key: (fault: Fault) => string): [key: string, faults: Fault[]][] {
  const groups = new Map<string, Fault[]>();
  for (const fault of faults) groups.set(key(fault), [...(groups.get(key(fault)) ?? []), fault]);
  return [...groups].sort(([, one], [, other]) => other.length - one.length);
}

/**
 * Empty texts drop out, so "list" and "" give "list" without a comma.
 */
const unique = (texts: readonly string[]) => [...new Set(texts)].filter(Boolean).join(', ');

/** Prints each cause once, with the fields that bring it about, and where. */
export function tellFaults(faults: readonly Fault[]): void {
  // A fault without a place is grouped by what was thrown.
  for (const [place, sameCause] of group(faults, ({ at, thrown }) => at || thrown)) {
    console.log(`\n${place}\n  ${sameCause[0]?.thrown}`);
    for (const [field, sameField] of group(sameCause, ({ answer, field }) => `${answer}  ${field}`)) {
      console.log(`  - ${field} ${unique(sameField.map(({ how }) => how))}`);
      for (const [what, there] of group(sameField, ({ part, lasts }) => unique([part, lasts])))
        console.log(
          `      ${what}: ${unique(there.map(({ page, who }) => (who === 'guest' ? `${page} (guest)` : page)))}`,
        );
    }
  }
}
