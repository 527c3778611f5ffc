import { forgetAnswers, giveAnswers, traffic } from './answers';
import { type Failure, tryAgain } from './drawing';
import { type Alteration, EVERY_VALUE, formatPath, HOWS } from './fields';
import { PAGES, type Page, PLAINEST } from './pages';
import { arrange, listAlterations, merge } from './plan';
import type { Visitor } from './visitor';

export interface Fault {
  page: string;
  who: string;
  answer: string;
  field: string;
  how: string;
  /** What is gone: the whole screen, or a part of it. */
  part: string;
  thrown: string;
  /** The first place in the app's own files. */
  at: string;
  lasts: string;
}

export interface Report {
  page: string;
  who: string;
  alterations: number;
  /** Those whose answer the screen did not ask for again. */
  missed: number;
  drawings: number;
  faults: Fault[];
}

/** Less than this of a screen may not show what else is wrong. */
const ENOUGH = 0.75;

const halve = <Item>(items: readonly Item[]) => {
  const half = Math.ceil(items.length / 2);
  return [items.slice(0, half), items.slice(half)];
};

export function createSweep(page: Page, visitor: Visitor) {
  const { who } = visitor;
  const report: Report = { page: page.name, who, alterations: 0, missed: 0, drawings: 0, faults: [] };
  const missed = new Set<Alteration>();
  /** How many texts there are, and those that are there every time. */
  let sound = { count: 0, texts: new Set<string>() };

  function draw(faults: readonly Alteration[] = []) {
    report.drawings += 1;
    return visitor.draw(page, faults);
  }

  function note({ answer, path, how }: Alteration, { error, part }: Failure, lasts: string): void {
    const place = { page: page.name, who, answer, field: formatPath(path), how };
    report.faults.push({ ...place, part, ...describe(error), lasts });
  }

  /** Draws the page with sound answers, and notes what it gets and shows. */
  async function listen(): Promise<Map<string, Map<string, boolean>>> {
    forgetAnswers();
    // The first time, files are still fetched.
    const before = new Set((await draw()).texts);
    const { texts, failures, route } = await draw();
    sound = { count: texts.length, texts: new Set(texts.filter((text) => before.has(text))) };
    const { heard } = traffic;
    for (const failure of failures.slice(0, 1))
      note({ answer: 'all', path: [], how: 'is null' }, failure, 'with sound answers');
    // A route that leads on to another one has few answers of its own.
    const target = PAGES.find(({ name }) => name === route && name !== page.name && !name.includes('['));
    if (target) {
      await visitor.draw(target);
      for (const name of traffic.heard.keys()) heard.delete(name);
    }
    return heard;
  }

  /** Which of these answers show on the page, or break it: one way or another, every value in them is wrong. */
  async function findShown(answers: readonly string[], how: Alteration['how']): Promise<readonly string[]> {
    if (answers.length === 0) return [];
    const { failures, texts } = await draw(answers.map((answer) => ({ answer, path: [EVERY_VALUE], how })));
    const left = new Set(texts);
    if (failures.length === 0 && [...sound.texts].every((text) => left.has(text))) return [];
    if (answers.length === 1) return answers;
    const found = [];
    for (const half of halve(answers)) found.push(...(await findShown(half, how)));
    return found;
  }

  /** What broke: whether "Try again" mends it, and if not, a new start of the app. Both get sound answers. */
  async function judge(alteration: Alteration, failure: Failure): Promise<void> {
    giveAnswers();
    if (await tryAgain()) return note(alteration, failure, '');
    const { failures } = await visitor.drawAgain(page);
    note(alteration, failure, failures.length > 0 ? 'stays down' : 'until a restart');
  }

  /** Draws the page with all of these at once, and with fewer when they break it or leave too little of it. */
  async function examine(alterations: readonly Alteration[]): Promise<void> {
    const { texts, failures } = await draw(alterations);
    const [failure] = failures;
    const isAlone = alterations.length === 1;
    if (isAlone || (!failure && texts.length >= ENOUGH * sound.count)) {
      for (const one of alterations) if (!traffic.given.has(one)) missed.add(one);
      if (failure) await judge(alterations[0] as Alteration, failure);
      return;
    }
    const before = report.faults.length;
    for (const some of divide(alterations, report.faults)) await examine(some);
    if (!failure || report.faults.length > before) return;
    // Nothing that was left over from an earlier drawing?
    const [again] = (await draw(alterations)).failures;
    if (again) for (const one of alterations) note(one, again, 'only together');
  }

  /** Draws everything that can be wrong. */
  async function sweepAll(): Promise<Report> {
    const heard = await listen();
    const isShared = (name: string) => page.name !== PLAINEST && visitor.everywhere.has(name);
    const shown = new Set([...heard.keys()].filter((name) => !isShared(name)));
    for (const how of HOWS) {
      const left = [...heard.keys()].filter((name) => !shown.has(name));
      for (const name of await findShown(left, how)) shown.add(name);
    }
    const alone: Alteration[][] = [];
    const together: Alteration[][][] = [];
    for (const name of shown) {
      const list = listAlterations(name, heard.get(name) ?? new Map());
      report.alterations += list.length;
      // A screen that hangs on this answer shows nothing of the others while something is wrong with it.
      const [loss, ...others] = list;
      if (!loss) continue;
      const { length } = (await draw([loss])).texts;
      if (length < ENOUGH * sound.count) alone.push([loss], ...arrange(others));
      else together.push([[loss], ...arrange(others)]);
    }
    for (const alterations of [...alone, ...merge(together)]) await examine(alterations);
    const again = [...missed];
    missed.clear();
    for (const one of again) await examine([one]);
    report.missed = missed.size;
    return report;
  }

  /** Draws the page a few times, each with one thing wrong in some of the answers. */
  async function sweepSome(drawings: number, chance: () => number): Promise<Report> {
    const heard = await listen();
    const lists = [...heard].map(([name, fields]) => listAlterations(name, fields));
    for (let count = 0; count < drawings; count += 1) {
      // With all of them, hardly a drawing would get past the loss of the profile.
      const some = lists.filter(() => chance() < 0.4);
      const alterations = some.flatMap((list) => list[Math.floor(chance() * list.length)] ?? []);
      report.alterations += alterations.length;
      const { failures } = await draw(alterations);
      if (failures.length > 0) await examine(alterations);
    }
    return report;
  }

  return { sweepAll, sweepSome };
}

function divide(alterations: readonly Alteration[], faults: readonly Fault[]): (readonly Alteration[])[] {
  // What is wrong with an answer that has broken the page before is likely to do it again.
  const isSuspect = ({ answer }: Alteration) => faults.some((fault) => fault.answer === answer);
  const suspects = alterations.filter(isSuspect);
  if (suspects.length > 0 && suspects.length < alterations.length)
    return [suspects, alterations.filter((one) => !isSuspect(one))];
  // A page that hangs on one answer loses much by most that can be wrong with it.
  if (new Set(alterations.map(({ answer }) => answer)).size === 1) return alterations.map((one) => [one]);
  return halve(alterations);
}

function describe(error: unknown): Pick<Fault, 'thrown' | 'at'> {
  const { message = String(error), name = 'Error', stack = '' } = (error ?? {}) as Partial<Error>;
  const own = stack.split('\n').find((line) => line.includes(`${process.cwd()}/src/`));
  const [at = ''] = /src\/[^\s)]+:\d+(?=:\d)/.exec(own ?? '') ?? [];
  return { thrown: `${name}: ${message.split('\n')[0]}`, at };
}
