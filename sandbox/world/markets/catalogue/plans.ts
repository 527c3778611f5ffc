import { hashText } from '../../noise.ts';
import { createEvent, DAY, type WorldEvent } from './worldModel.ts';

/** What all questions have in common: tags (the display category first), days until the end, daily volume. */
export interface Topic {
  tags: readonly string[];
  days: number;
  volume: number;
  motif?: string;
  nerves?: number;
}

const DATES = new Intl.DateTimeFormat('en-US', { month: 'long', day: 'numeric', timeZone: 'UTC' });

export const dateText = (at: number): string => DATES.format(at);

/** Fills "{end}" with the day on which the question is decided. */
const fill = (text: string, endsAt: number) => text.replaceAll('{end}', dateText(endsAt));

export class Planner {
  readonly today: number;
  readonly events: WorldEvent[] = [];
  #number: number;

  /** `today` is the start of a UTC day; ids count up from `firstId`. */
  constructor(today: number, firstId: number) {
    this.today = today;
    this.#number = firstId;
  }

  nextId(): string {
    this.#number += 1;
    return String(this.#number);
  }

  #frame(title: string, topic: Topic) {
    const endsAt = this.today + topic.days * DAY - 1000;
    const filled = fill(title, endsAt);
    const age = 4 + (hashText(title) % 90);
    return {
      id: this.nextId(),
      title: filled,
      tags: topic.tags,
      startsAt: endsAt - Math.max(topic.days, 0) * DAY - age * DAY,
      endsAt,
      volume24h: topic.volume,
      nerves: topic.nerves ?? 1,
      art: topic.motif ?? topic.tags[0],
    };
  }

  /** One question with the answers Yes and No, or with two names. */
  ask(title: string, topic: Topic, chance: number, outcomes?: readonly [string, string]): void {
    const frame = this.#frame(title, topic);
    const answers = outcomes
      ? `This market resolves to "${outcomes[0]}" or to "${outcomes[1]}", whichever comes true`
      : 'This market resolves to "Yes" if the answer to its question is yes';
    this.events.push(
      createEvent({
        ...frame,
        description: `${answers} by 11:59 PM UTC on ${dateText(frame.endsAt)}. The primary source is official information; a consensus of credible reporting will also be used.`,
        odds: { kind: 'single', chance },
        markets: [{ question: frame.title, outcomes }],
      }),
    );
  }

  /** Several answers of which exactly one comes true. `question` names each ("Will {name} win …?"). */
  choose(title: string, question: string, topic: Topic, choices: Record<string, number>): void {
    const frame = this.#frame(title, topic);
    this.events.push(
      createEvent({
        ...frame,
        description: `This event resolves to exactly one answer by ${dateText(frame.endsAt)}. Each market resolves to "Yes" if its answer is the one that comes true, and to "No" otherwise.`,
        odds: { kind: 'exclusive', chances: Object.values(choices) },
        negRisk: true,
        markets: Object.keys(choices).map((name) => ({
          question: fill(question.replaceAll('{name}', name), frame.endsAt),
          groupItemTitle: name,
        })),
      }),
    );
  }

  /** "Above ___" questions over one figure. */
  above(
    title: string,
    question: string,
    topic: Topic,
    figure: { centre: number; scale: number; rungs: readonly number[]; label(rung: number): string },
  ): void {
    const frame = this.#frame(title, topic);
    this.events.push(
      createEvent({
        ...frame,
        description: `Each market resolves to "Yes" if the figure published for ${dateText(frame.endsAt)} is above the one named. Later corrections are not considered.`,
        odds: { kind: 'ladder', centre: figure.centre, scale: figure.scale, rungs: [...figure.rungs] },
        markets: figure.rungs.map((rung) => ({
          question: fill(question.replaceAll('{rung}', figure.label(rung)), frame.endsAt),
          groupItemTitle: figure.label(rung),
        })),
      }),
    );
  }
}
