/*
 * Turns stored messages into what a given viewer gets to see, in full for rooms and sockets or
 * shortened for a market's preview. Both forms take the author from one place, which decides
 * between support, a former member and a real profile. Nothing is cached: names, reactions and
 * position figures are worked out on each call, so a deletion or a new stance shows the next time
 * a message is built.
 */
import type { Json } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';
import { avatarAt, memberByUser } from '../../world/social/members.ts';
import { SUPPORT_DESK } from './crowd/supportThreads.ts';
import { isTopTrader, marketCard, positionCard, reputationOf, sideOf, worthOf } from './positions.ts';
import { isStaff } from './rooms.ts';
import type { Attachment, Message, Stance } from './talk.ts';

/** Who looks, and where pictures are served. */
export interface Viewer {
  /**
   * Undefined for a visitor who isn't signed in, whose viewerReaction is then null.
   */
  person: Person | undefined;
  origin: string;
}

/**
 * Keeps the first six and the last four characters: 0x12345678abcd becomes 0x1234…abcd.
 */
const shorten = (wallet: string): string => `${wallet.slice(0, 6)}…${wallet.slice(-4)}`;

interface AuthorSnapshot {
  profileId?: string;
  username: string;
  avatarUrl?: string;
  walletShort: string;
  repTier: string;
}

const nameless = (username: string): AuthorSnapshot => ({ username, walletShort: '—', repTier: 'new' });

const authorOf = (sandbox: Sandbox, { authorId, room, isAnonymous }: Message) => {
  // An anonymous message skips the lookup, so no profile data can reach the views through it.
  const member = isAnonymous ? undefined : memberByUser(sandbox, authorId);
  const isSupport = authorId === SUPPORT_DESK || (room.kind === 'support' && isStaff(member?.person));
  return { member, isSupport };
};

function shownAuthor(sandbox: Sandbox, message: Message, origin: string): AuthorSnapshot {
  const { member, isSupport } = authorOf(sandbox, message);
  // Support answers as one, whoever sits there.
  if (isSupport) return nameless('Support');
  // Reached by anonymous messages as well as by authors whose id no longer finds a member.
  if (!member) return nameless('Former member');
  const walletShort = shorten(member.walletAddress);
  return {
    profileId: member.profileId,
    username: member.username || walletShort,
    avatarUrl: avatarAt(origin, member) || undefined,
    walletShort,
    repTier: reputationOf(sandbox, member),
  };
}

export function reactionsOf({ crowdStances, stances }: Message): Record<Stance, number> {
  // Adds the crowd's fixed counts to the stances of real people: three "helpful" from the crowd
  // and two from people make five.
  const given = [...stances.values()];
  const total = (stance: Stance) => crowdStances[stance] + given.filter((one) => one === stance).length;
  return { helpful: total('helpful'), challenge: total('challenge') };
}

/** The outcome that the author stands for, as far as they have shown it. */
const stanceSide = ({ position, call }: Message) => {
  // A shown position outranks a named call. Outcome 0 is a valid side, so the checks here are for
  // undefined and not for falsy values.
  const outcome = position?.outcome ?? call;
  return outcome === undefined ? undefined : sideOf(outcome);
};

/** Quotes follow the message that they quote: what was deleted is gone there, too. */
const quoted = (sandbox: Sandbox, message: Message, origin: string) => ({
  messageId: message.id,
  authorUsername: shownAuthor(sandbox, message, origin).username,
  bodyExcerpt: message.isDeleted ? '' : message.body.slice(0, 80),
});

export const shownAttachment = ({ id, width, height }: Attachment) => ({
  id,
  contentPath: `/api/v1/chat/attachments/${id}`,
  width,
  height,
});

/** A message as it is answered, in the room by the name that was asked for. */
export function shownMessage(
  sandbox: Sandbox,
  message: Message,
  { person, origin }: Viewer,
  roomName = message.room.id,
): Json {
  const { id, authorId, clientMsgId, isAnonymous, isDeleted, repliesTo, position, market } = message;
  const attachments = message.attachments.map(shownAttachment);
  const embeds = [
    ...(position ? [positionCard(sandbox, position)] : []),
    ...(market ? [marketCard(sandbox, market)] : []),
  ];
  // A deleted message loses its text, mentions, attachments and embeds, but keeps its id, author
  // and time so that clients can replace it in its place.
  const content = isDeleted
    ? { body: '', mentions: [], badges: {}, state: 'deleted' }
    : {
        body: message.body,
        mentions: message.mentions,
        ...(attachments.length > 0 && { attachments }),
        ...(embeds.length > 0 && { embeds }),
        badges: { side: stanceSide(message) },
        state: 'visible',
      };
  return {
    id,
    roomId: roomName,
    authorId: isAnonymous ? `former-${id}` : authorId,
    authorSnapshot: shownAuthor(sandbox, message, origin),
    ...content,
    ...(repliesTo && { replyTo: quoted(sandbox, repliesTo, origin) }),
    // Nobody has reacted: there is nothing to count.
    reactions: Object.fromEntries(Object.entries(reactionsOf(message)).filter(([, count]) => count > 0)),
    viewerReaction: (person && message.stances.get(person.id)) ?? null,
    clientMsgId,
    createdAt: new Date(message.at).toISOString(),
  };
}

/** What backs a message: a position that was shown, an outcome that was named, or a good record. */
function evidenceOf(sandbox: Sandbox, message: Message) {
  const { position } = message;
  const { member } = authorOf(sandbox, message);
  const isTop = member !== undefined && isTopTrader(sandbox, member);
  const side = stanceSide(message);
  // The strongest evidence wins: a position comes before a call, and a call before a good record.
  // The exact size is given for top traders only, others get the bucket and null.
  if (position) {
    const { sizeBucket } = positionCard(sandbox, position);
    const exactSizeUsd = isTop ? Number(worthOf(sandbox, position).toFixed(2)) : null;
    return { kind: 'position', side, sizeBucket, exactSizeUsd };
  }
  if (side) return { kind: 'call', side };
  return isTop ? { kind: 'top_trader' } : null;
}

const LONGEST_EXCERPT = 280;

/** A message as the preview of a market's talk shows it. */
export function shownInPreview(sandbox: Sandbox, message: Message, { person, origin }: Viewer) {
  // Unlike the full view, the preview names the tier reputationTier, leaves out the short wallet
  // and keeps reaction counts of zero.
  const { profileId, username, avatarUrl, repTier } = shownAuthor(sandbox, message, origin);
  return {
    id: message.id,
    author: { profileId, username, avatarUrl, reputationTier: repTier },
    createdAt: new Date(message.at).toISOString(),
    excerpt: message.body.slice(0, LONGEST_EXCERPT),
    badge: evidenceOf(sandbox, message),
    reactions: reactionsOf(message),
    viewerReaction: (person && message.stances.get(person.id)) ?? null,
  };
}
