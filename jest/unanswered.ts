import { waitFor } from '@testing-library/react';
import { startAppTime } from './appTime';
import { renderApp } from './renderApp';
import { slide } from './slide';
import { endTestApp, startTestApp, type TestApp, type TestAppOptions } from './testApp';
import {
  breakOffSilence,
  isAnswering,
  leaveUnanswered,
  takeRequests,
  type Unanswered,
  watchRequests,
} from './watchedRequests';

/** A screen that moves money, with nothing entered yet. */
export interface MoneyScreen {
  /** Enters all that comes before the last step. */
  enter?(): Promise<unknown>;
  /** The slider or button of that step, as soon as it can be used. */
  control(): HTMLElement | null;
  /** What has left the person's account, in any unit. */
  paid(): bigint | number;
  /** Presses what leads away from the screen. */
  leave(): void;
  hasLeft(): boolean;
}

export interface MoneyJourney {
  options?: TestAppOptions;
  /** Gives the person what the journey needs, once; the screen may be opened many times after that. */
  prepare?(app: TestApp): unknown;
  open(app: TestApp): Promise<MoneyScreen>;
  /** What the app says of money that has surely moved, that surely has not, and while nobody knows. */
  says: Readonly<Record<'done' | 'notSent' | 'unknown', RegExp>>;
}

const MINUTE_MS = 60_000;
/**
 * A signature may take the whole minute: this is for what comes before and after it. Ciphers work beside the app's own
 * time, and on a machine that runs eight such tests at once it flies while they do.
 */
const MOMENT_MS = 40_000;
/** A screen says this while it asks for something, and must not go on saying it. */
const ASKING = /(Checking|Getting|Loading|Preparing)[^.…]{0,40}…/;
const WRITES = /^(POST|PUT) |sendRawTransaction|sendTransaction/;
const TECHNICAL = /Network request|Failed to fetch(?! quote)|timed out|AbortError|TypeError|HTTP \d/;

const readPage = () => (document.body.textContent ?? '').replace(/\s+/g, ' ');
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const comesTrue = (check: () => boolean, timeout: number) =>
  waitFor(() => expect(check()).toBe(true), { timeout }).then(
    () => true,
    () => false,
  );

/** An app whose requests are watched, and which ends once nothing of it is under way. */
async function inApp<Result>(options: TestAppOptions = {}, work: (app: TestApp) => Promise<Result>) {
  const app = await startTestApp(options);
  watchRequests(app);
  takeRequests();
  try {
    return await work(app);
  } finally {
    breakOffSilence();
    await pause(3000);
    await endTestApp();
  }
}

/** Up to the last step. False: it does not come to that. */
export async function enter({ enter: work, control }: MoneyScreen): Promise<boolean> {
  try {
    await work?.();
  } catch {
    return false;
  }
  return comesTrue(() => control() !== null, MINUTE_MS);
}

/** What the person reads in the minute after the last step. */
async function takeLastStep({ control }: MoneyScreen, { says }: MoneyJourney, isCutShort: boolean) {
  let texts = '';
  const read = () => {
    texts += `\n${readPage()}`;
  };
  const observer = new MutationObserver(read);
  observer.observe(document.body, { subtree: true, childList: true, characterData: true });
  const endsAt = Date.now() + MINUTE_MS + MOMENT_MS;
  slide(control() as HTMLElement);
  const isTold = await comesTrue(
    () => Object.values(says).some((words) => words.test(texts)),
    endsAt - Date.now(),
  );
  const requests = takeRequests();
  await pause(isCutShort ? 5000 : endsAt - Date.now());
  read();
  observer.disconnect();
  return { texts, isTold, requests };
}

/** What is wrong with what the person gets when nobody answers. */
async function walk(journey: MoneyJourney, fault?: Unanswered, isFromTheStart = false) {
  const wrong: string[] = [];
  leaveUnanswered(isFromTheStart ? fault : undefined);
  const money = await inApp(journey.options, async (app) => {
    await journey.prepare?.(app);
    const screen = await journey.open(app);
    const paidBefore = Number(screen.paid());
    const paid = () => Number(screen.paid()) - paidBefore;
    const isReady = await enter(screen);
    const before = takeRequests();
    let during: string[] = [];
    let texts = readPage();
    if (!isReady) {
      // What is tried again by itself says between two tries that it has failed.
      const hasStopped = await comesTrue(() => !ASKING.test(readPage()), MINUTE_MS / 2 + MOMENT_MS);
      if (!hasStopped) wrong.push(`it goes on with "${ASKING.exec(readPage())?.[0]}"`);
    } else if (!isFromTheStart) {
      // What has just become usable is so only once React is done.
      await pause(100);
      leaveUnanswered(fault);
      const step = await takeLastStep(screen, journey, fault === undefined);
      ({ texts, requests: during } = step);
      // With every answer there the money leaves sooner or later, whatever else this machine does.
      if (!fault) await comesTrue(() => paid() !== 0, MINUTE_MS);
      // Sliders always hold both of their labels: only what was asked for tells whether the work has begun.
      if (!step.isTold) {
        const read = [...new Set(texts.split('\n'))].join('" and then "');
        wrong.push(`nothing is said of the money: "${read}", after ${during.join(', ') || 'no request'}`);
      }
      const { done, notSent } = journey.says;
      const isUntrue = (paid() === 0 ? done : notSent).exec(texts);
      if (isUntrue) wrong.push(`it is not true that "${isUntrue[0]}"`);
    }
    wrong.push(...(TECHNICAL.exec(texts)?.slice(0, 1) ?? []));
    if (!screen.hasLeft()) screen.leave();
    if (!(await comesTrue(screen.hasLeft, 2000))) wrong.push('the screen can not be left');
    return { before, during, paid, isReady };
  });
  return { ...money, wrong };
}

/** What any app asks for, whatever its screen is. */
async function findUsualRequests(): Promise<ReadonlySet<string>> {
  return inApp({}, async () => {
    await renderApp(null);
    await pause(20_000);
    return new Set(takeRequests());
  });
}

/**
 * Walks each of these journeys, and then again for every request of it, which nobody answers: within a minute the
 * person reads something true and can leave the screen, and nothing is paid twice.
 */
export function describeUnanswered(journeys: Readonly<Record<string, MoneyJourney>>): void {
  test.each(Object.entries(journeys))(
    '%s',
    async (_, journey) => {
      startAppTime(isAnswering);
      const usual = await findUsualRequests();
      const { before, during, wrong, paid } = await walk(journey);
      const price = paid();
      expect([wrong, price > 0]).toEqual([[], true]);

      const faults: string[] = [];
      async function walkWithout(fault: Unanswered, isFromTheStart?: boolean): Promise<boolean> {
        const walked = await walk(journey, fault, isFromTheStart);
        const hasPaid = walked.paid() > 0;
        // Prices move a little between two runs.
        if (walked.paid() > 1.9 * price) walked.wrong.push('it is paid twice');
        const name = `${fault.request}${fault.arrives ? '' : ', which is lost'}`;
        faults.push(...walked.wrong.map((what) => `${name}: ${what}`));
        return hasPaid;
      }
      for (const request of before) {
        if (!usual.has(request)) await walkWithout({ request, arrives: true }, true);
      }
      for (const request of during) {
        if (usual.has(request)) continue;
        // Whether the money has moved makes a difference only where it may have.
        const hasPaid = await walkWithout({ request, arrives: true });
        if (hasPaid && WRITES.test(request)) await walkWithout({ request, arrives: false });
      }
      expect(faults).toEqual([]);
    },
    300_000,
  );
}
