import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { CROWD_SIZE, traderAt } from '../markets/crowd.ts';
import { chanceAt, hashText } from '../noise.ts';
import { allPeople, type Person, personById } from '../people/people.ts';
import { profileOf } from '../people/profiles.ts';
import { linkedAccountsOf } from '../venue/linkedAccounts.ts';
import { walletOf } from '../venue/venueAccount.ts';

/**
 * Somebody whom others meet by name: in posts, clans, chats and on boards. Most of the crowd are members too, so that
 * a name in the feed belongs to a wallet whose trades and record everybody can look up.
 */
export interface Member {
  /** The public id, 24 hexadecimal digits. */
  profileId: string;
  userId: string;
  /** Without the "@". Empty until the person has chosen one. */
  username: string;
  displayName: string;
  avatarUrl: string;
  bio: string;
  /** Where their predictions are held, in lower case. */
  walletAddress: string;
  /** Every wallet on the venue that is proven to be theirs, in lower case. */
  verifiedWallets: readonly string[];
  /** Their names elsewhere, as far as they have linked them. */
  linkedAccounts: { x?: string; discord?: string; telegram?: string };
  /** Only for those who can sign in. */
  person?: Person;
}

const profileIdOf = (userId: string) => digest('social profile', userId).slice(0, 24);

const BIOS = [
  'Politics by day, playoffs by night.',
  'Small edges, many markets.',
  'I post what I buy.',
  'Weather nerd with a spreadsheet.',
  '',
  '',
];

/** The members of the crowd are the same in every sandbox. */
const crowd: readonly Member[] = Array.from({ length: CROWD_SIZE }, (_, index) => {
  const { wallet, displayName, pseudonym, image } = traderAt(index);
  const seed = hashText(wallet);
  const userId = `crowd-${index}`;
  const member: Member = {
    profileId: profileIdOf(userId),
    userId,
    username: `${(displayName ?? pseudonym).toLowerCase().replace(/[^a-z0-9]+/g, '_')}${displayName && !/\d$/.test(displayName) ? index : ''}`,
    displayName: displayName ?? pseudonym.replace('-', ' '),
    avatarUrl: image ?? '',
    bio: BIOS[Math.floor(chanceAt(seed, 22) * BIOS.length)] ?? '',
    walletAddress: wallet,
    verifiedWallets: [wallet],
    linkedAccounts: {
      // The venue's own board shows the same people with an X account.
      ...(displayName && seed % 9 === 0 && { x: displayName }),
      ...(displayName && seed % 7 === 0 && { discord: displayName }),
    },
  };
  return withGaps(member, userId, { displayName: '', avatarUrl: '', bio: '' });
}).filter(({ walletAddress }) => chanceAt(hashText(walletAddress), 21) < 0.9);

const byWallet = new Map(crowd.map((member) => [member.walletAddress, member]));
const byProfile = new Map(crowd.map((member) => [member.profileId, member]));
const byUser = new Map(crowd.map((member) => [member.userId, member]));

export const crowdMembers = (): readonly Member[] => crowd;

const handleOf = (account: unknown): string | undefined =>
  (account as { username?: string } | undefined)?.username || undefined;

export function memberOf(sandbox: Sandbox, person: Person): Member {
  const { userName, avatar, x, discord, telegram } = profileOf(sandbox, person);
  const walletAddress = walletOf(sandbox, person.id).toLowerCase();
  return {
    profileId: profileIdOf(person.id),
    userId: person.id,
    username: userName,
    displayName: userName,
    avatarUrl: avatar,
    bio: '',
    walletAddress,
    verifiedWallets: [walletAddress, ...linkedAccountsOf(sandbox, person.id).map(({ holder }) => holder)],
    linkedAccounts: { x: handleOf(x), discord: handleOf(discord), telegram: handleOf(telegram) },
    person,
  };
}

/** Where the member's picture is served; pictures of our own need the origin before them. */
export const avatarAt = (origin: string, { avatarUrl }: Pick<Member, 'avatarUrl'>): string =>
  avatarUrl.startsWith('/') ? `${origin}${avatarUrl}` : avatarUrl;

/** Everybody, the crowd first. */
export const allMembers = (sandbox: Sandbox): Member[] => [
  ...crowd,
  ...allPeople(sandbox).map((person) => memberOf(sandbox, person)),
];

export function memberByProfile(sandbox: Sandbox, profileId: string): Member | undefined {
  const person = allPeople(sandbox).find(({ id }) => profileIdOf(id) === profileId);
  return person ? memberOf(sandbox, person) : byProfile.get(profileId);
}

export function memberByUser(sandbox: Sandbox, userId: string): Member | undefined {
  const person = personById(sandbox, userId);
  return person ? memberOf(sandbox, person) : byUser.get(userId);
}

export function memberByWallet(sandbox: Sandbox, wallet: string): Member | undefined {
  const address = wallet.toLowerCase();
  const person = allPeople(sandbox).find(
    ({ id }) =>
      walletOf(sandbox, id).toLowerCase() === address ||
      linkedAccountsOf(sandbox, id).some(({ holder }) => holder === address),
  );
  return person ? memberOf(sandbox, person) : byWallet.get(address);
}
