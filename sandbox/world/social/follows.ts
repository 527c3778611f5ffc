import { defineState, type Sandbox } from '../../sandbox.ts';
import { chanceAt, hashText } from '../noise.ts';
import { crowdMembers, type Member, memberByProfile } from './members.ts';

/** Who follows whom: profiles of the app, and wallets on the venue, whether anybody here owns them or not. */

interface WalletAlerts {
  /** Tells of every trade. */
  activity: boolean;
  /** Tells when a market is decided in which the wallet has shares. */
  resolution: boolean;
}

const follows = defineState(() => ({
  /** Profile ids, by the follower's user id; the newest last. */
  profiles: new Map<string, Set<string>>(),
  /** Wallets in lower case, by the follower's user id. */
  wallets: new Map<string, Map<string, WalletAlerts>>(),
}));

let crowdFollows: Map<string, Set<string>> | undefined;

/** The crowd's own follows never change. Some of them are known to many, most to a few. */
function crowdFollowsOf(userId: string): ReadonlySet<string> {
  crowdFollows ??= new Map(
    crowdMembers().map(({ userId: follower }) => {
      const seed = hashText(`follows/${follower}`);
      const followed = crowdMembers().filter((other, place) => {
        const fame = 0.03 + 0.4 * chanceAt(hashText(other.walletAddress), 25) ** 3;
        return other.userId !== follower && chanceAt(seed, place) < fame;
      });
      return [follower, new Set(followed.map(({ profileId }) => profileId))];
    }),
  );
  return crowdFollows.get(userId) ?? new Set();
}

export const followedProfileIds = (sandbox: Sandbox, userId: string): ReadonlySet<string> =>
  follows(sandbox).profiles.get(userId) ?? crowdFollowsOf(userId);

/** The newest first. */
export const followedMembers = (sandbox: Sandbox, userId: string): Member[] =>
  [...followedProfileIds(sandbox, userId)]
    .reverse()
    .flatMap((profileId) => memberByProfile(sandbox, profileId) ?? []);

export function followProfile(sandbox: Sandbox, userId: string, profileId: string, isFollowing: boolean) {
  const own = follows(sandbox).profiles.get(userId) ?? new Set();
  follows(sandbox).profiles.set(userId, own);
  if (isFollowing) own.add(profileId);
  else own.delete(profileId);
}

export function followerCountOf(sandbox: Sandbox, profileId: string): number {
  const people = [...follows(sandbox).profiles.values()];
  const crowd = crowdMembers().filter(({ userId }) => crowdFollowsOf(userId).has(profileId));
  return crowd.length + people.filter((followed) => followed.has(profileId)).length;
}

/** The wallets that somebody follows, with the alerts they want; the newest last. */
export function followedWallets(sandbox: Sandbox, userId: string): Map<string, WalletAlerts> {
  const known = follows(sandbox).wallets.get(userId) ?? new Map<string, WalletAlerts>();
  follows(sandbox).wallets.set(userId, known);
  return known;
}
