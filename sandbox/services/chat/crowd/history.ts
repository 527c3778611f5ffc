import type { Chance } from '../../../random.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, HOUR, MINUTE, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { opensAt } from '../../../world/markets/world.ts';
import { chanceAt, hashText } from '../../../world/noise.ts';
import { clanMembers } from '../../../world/social/clans.ts';
import { talkedMarkets } from '../../../world/social/crowdTrades.ts';
import { crowdMembers, type Member } from '../../../world/social/members.ts';
import { openPositions, type SharedPosition } from '../positions.ts';
import type { Room } from '../rooms.ts';
import { ANSWERS, ASIDES, CLAN_TALK, REPLIES, SMALL_TALK } from './lines.ts';
import { fillIn, isOpenQuestion, type Remark, remarkOn } from './speech.ts';

/** Something that one of the crowd says. */
export interface Utterance {
  authorId: string;
  body: string;
  /** The outcome that the speaker comes out for. */
  call?: 0 | 1;
  /** They show what they hold. */
  position?: SharedPosition;
  /** They point at a market. */
  market?: WorldMarket;
  /** It answers what was said last. */
  isAnswer: boolean;
}

export interface Scene {
  sandbox: Sandbox;
  room: Room;
  chance: Chance;
  /** The lines that were said, so that nobody repeats the last ones. */
  said: string[];
  /** Who has shown a position here. */
  shown: Set<string>;
}

function speakers({ sandbox, room }: Scene): readonly Member[] {
  if (room.kind !== 'clan') return crowdMembers();
  return clanMembers(sandbox, room.clan.id).filter(({ person }) => !person);
}

/** In a market's room, half of those who speak have money in it. */
function pickSpeaker(scene: Scene): Member | undefined {
  const { sandbox, room, chance } = scene;
  const everybody = speakers(scene);
  if (everybody.length === 0) return undefined;
  if (room.kind === 'market' && chance.next() < 0.5) {
    const holders = everybody.filter((member) => openPositions(sandbox, member, room.market).length > 0);
    if (holders.length > 0) return chance.pick(holders);
  }
  return chance.pick(everybody);
}

/** How many lines pass before one may come again. */
const MEMORY = 14;

interface Thought extends Remark {
  isAnswer?: boolean;
  /** They point at the market that they speak of. */
  isAside?: boolean;
}

function think({ room, chance }: Scene, at: number, leaning: 0 | 1, canAnswer: boolean): Thought {
  if (room.kind === 'post') return { line: chance.pick(REPLIES) };
  if (canAnswer && chance.next() < 0.25) return { line: chance.pick(ANSWERS), isAnswer: true };
  if (room.kind === 'market') return remarkOn(room.market, at, chance, leaning);
  if (chance.next() < 0.5) return { line: chance.pick(ASIDES), isAside: true };
  return { line: chance.pick(room.kind === 'clan' ? CLAN_TALK : SMALL_TALK) };
}

/** The market that a room is about. Elsewhere it is one of those that everybody trades. */
function subjectOf({ sandbox, room, chance }: Scene, at: number): WorldMarket {
  if (room.kind === 'market') return room.market;
  return chance.pick(talkedMarkets(sandbox).filter((market) => isOpenQuestion(market, at)));
}

/** What the crowd says next in a room; nothing where none of it may speak. */
export function speak(scene: Scene, at: number, canAnswer: boolean): Utterance | undefined {
  const { sandbox, room, chance, shown, said } = scene;
  const speaker = pickSpeaker(scene);
  if (!speaker) return undefined;
  const market = subjectOf(scene, at);

  const [held] = room.kind === 'market' ? openPositions(sandbox, speaker, market) : [];
  // Who holds nothing has an opinion all the same, and keeps it.
  const opinion = chanceAt(hashText(`${speaker.userId}/${market.conditionId}`), 1) < 0.5 ? 0 : 1;
  let thought = think(scene, at, held?.outcome ?? opinion, canAnswer);
  for (let tries = 0; tries < 8 && said.slice(-MEMORY).includes(thought.line); tries++) {
    thought = think(scene, at, held?.outcome ?? opinion, canAnswer);
  }
  const { line, call, isAnswer = false, isAside = false } = thought;
  said.push(line);

  const isShown = held !== undefined && !isAnswer && !shown.has(speaker.userId) && chance.next() < 0.45;
  if (isShown) shown.add(speaker.userId);
  return {
    authorId: speaker.userId,
    body: fillIn(line, market, at),
    isAnswer,
    call,
    ...(isShown && { position: held }),
    ...(isAside && chance.next() < 0.5 && { market }),
  };
}

/** How much has been said before anybody looks. Few speak about small markets, and nobody about the smallest. */
function lengthOf({ sandbox, room }: Scene): { count: number; since: number } {
  const now = sandbox.now();
  switch (room.kind) {
    case 'global':
      return { count: 130, since: now - 2 * DAY };
    case 'clan':
      return { count: 12, since: now - 2 * DAY };
    case 'market': {
      const { event } = room.market;
      const since = Math.max(opensAt(event), now - 3 * DAY);
      const wanted = Math.round((Math.log10(event.volume24h + 1) - 3.5) * 12);
      return { count: Math.max(Math.min(wanted, Math.floor((now - since) / (2 * MINUTE))), 0), since };
    }
    default:
      // The discussion under a post begins with the first reply that the post counts.
      return { count: 0, since: now };
  }
}

/** What was said before, oldest first. More of it is from the last hours. */
export function pastTalk(scene: Scene): (Utterance & { at: number })[] {
  const { count, since } = lengthOf(scene);
  const now = scene.sandbox.now();
  const latest = now - Math.min(HOUR / 20, (now - since) / 2);
  const moments = Array.from({ length: count }, () =>
    Math.round(latest - (latest - since) * scene.chance.next() ** 1.5),
  ).sort((one, other) => one - other);
  return moments.flatMap((at, index) => {
    const utterance = speak(scene, at, index > 0);
    return utterance ? [{ ...utterance, at }] : [];
  });
}
