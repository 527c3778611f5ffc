/*
 * Finds people by text in two separate groups: members of the app, and traders of the venue who
 * have no account here. The profile search uses only the first group through find; the trader
 * search runs both and says in its meta how complete the result is. A disturbance set by a lever
 * empties one or both groups of the trader search until another lever ends it. Queries are
 * trimmed, lowercased and freed of a leading @ before they are compared, and the helpers rely on
 * that.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { numberOf } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { CROWD_SIZE, type Trader, traderAt } from '../../../world/markets/crowd.ts';
import { hashText } from '../../../world/noise.ts';
import { followedWallets } from '../../../world/social/follows.ts';
import { allMembers, type Member, memberByWallet } from '../../../world/social/members.ts';
import type { Viewer } from '../../../world/social/posts.ts';
import { shownProfile } from '../../../world/social/profiles.ts';
import { done, routeOf, socialRoutes, viewerOf } from '../socialRoutes.ts';

/**
 * These words serve three purposes: the choices of the lever, the stored state, and the state
 * reported in the answer.
 */
const MISHAPS = ['partial', 'unavailable'] as const;
/**
 * An absent value means that the search works as usual.
 */
const disturbance = defineState((): { current?: (typeof MISHAPS)[number] } => ({}));

/**
 * Accepts lowercase only, so it must be given the cleaned query and not the text as typed.
 */
const isAddress = (text: string) => /^0x[0-9a-f]{40}$/.test(text);

/**
 * A wallet counts only when the query is the whole address, while any part of a username or
 * display name is enough. Both reasons can hold at once, and matchedBy then lists the wallet
 * first.
 */
function matchOf(member: Member, query: string): { matchedBy: string[]; wallet: string | null } {
  const wallet = member.verifiedWallets.find((own) => own === query) ?? null;
  const isNamed = [member.username, member.displayName].some((name) => name.toLowerCase().includes(query));
  return { matchedBy: [...(wallet ? ['wallet'] : []), ...(isNamed ? ['nuvra_text'] : [])], wallet };
}

/** Those wallets of the venue that belong to nobody here: the others are found by their profiles. */
const strangers = (sandbox: Sandbox): Trader[] =>
  Array.from({ length: CROWD_SIZE }, (_, index) => traderAt(index)).filter(
    ({ wallet }) => !memberByWallet(sandbox, wallet),
  );

/**
 * The address is among the names, so a stranger can be found by a part of it, unlike a member. A
 * missing display name becomes empty text to keep the comparison simple.
 */
const namesOf = ({ wallet, displayName, pseudonym }: Trader) => [wallet, displayName ?? '', pseudonym];

/** Who somebody is on the venue. */
export const identityOf = ({ wallet, displayName, pseudonym, image }: Trader, origin: string) =>
  withGaps(
    {
      name: displayName ?? undefined,
      pseudonym,
      profileImage: image ? `${origin}${image}` : undefined,
      xUsername: displayName && hashText(wallet) % 9 === 0 ? displayName : undefined,
    },
    wallet,
    { pseudonym: undefined },
  );

/** Searches for people: by the names they have here, and on the venue. */
export function search(sandbox: Sandbox): void {
  const find = (text: string) => {
    const query = text.trim().toLowerCase().replace(/^@/, '');
    if (query.length < 2) return [];
    // Those whose username starts with the query come first: for "ann", "anna" goes before
    // "joanne". Within both halves the order of allMembers is kept, because the sort is stable.
    return allMembers(sandbox)
      .map((member) => ({ member, ...matchOf(member, query) }))
      .filter(({ matchedBy }) => matchedBy.length > 0)
      .sort((one, other) => Number(isStart(other.member, query)) - Number(isStart(one.member, query)));
  };
  const isStart = ({ username }: Member, query: string) => username.toLowerCase().startsWith(query);

  const resultOf = ({ member, matchedBy, wallet }: ReturnType<typeof find>[number], viewer: Viewer) => {
    const profile = shownProfile(sandbox, member, viewer);
    // The relationship decides whether following is offered: to everybody except the person
    // themselves.
    const { isSelf } = profile.viewerRelationship;
    return {
      identityKind: 'nuvra_profile',
      source: 'NUVRA_PROFILE',
      sourceLabel: 'Nuvra profile',
      profile,
      records: member.verifiedWallets.map((walletAddress) => ({ walletAddress })),
      matchedRecordWalletAddress: wallet,
      matchedBy,
      viewer: profile.viewerRelationship,
      actions: { canFollow: !isSelf, canViewRecord: member.verifiedWallets.length > 0 },
    };
  };

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.profileSearch), (c) => {
      const viewer = viewerOf(sandbox, c);
      // Cut only after sorting, so the best matches survive a small limit. The disturbance is not
      // consulted here.
      const found = find(c.req.query('q') ?? '').slice(0, numberOf(c, 'limit', 20, 50));
      return done(
        c,
        found.map(({ member }) => shownProfile(sandbox, member, viewer)),
      );
    });
    routes.get(routeOf(socialPaths.traderSearch), (c) => {
      const viewer = viewerOf(sandbox, c);
      const limit = numberOf(c, 'limit', 20, 50);
      const text = c.req.query('query') ?? '';
      // The same cleaning as in find, repeated for the traders. find gets the raw text below, as
      // it cleans its own input.
      const query = text.trim().toLowerCase().replace(/^@/, '');
      const { current } = disturbance(sandbox);
      // Nobody is signed in when this is undefined, and the traders are then all shown as not
      // followed.
      const followed = viewer.person && followedWallets(sandbox, viewer.person.id);
      // Goes through the whole crowd for each request. The check of the length keeps short queries
      // from matching, as in find.
      const onchain = strangers(sandbox).filter(
        (trader) => query.length > 1 && namesOf(trader).some((name) => name.toLowerCase().includes(query)),
      );
      // "partial" empties only the traders and "unavailable" empties both groups. The request
      // still succeeds, and meta.state is what tells an empty result from a disturbed one. The
      // kind of query is tested on two texts: the address on the cleaned one, the @ on the typed
      // one, since cleaning removes it. An address is recognised first, so one written with an @
      // still counts as a wallet.
      return done(c, {
        groups: {
          nuvraProfiles:
            current === 'unavailable'
              ? []
              : find(text)
                  .slice(0, limit)
                  .map((match) => resultOf(match, viewer)),
          // The venue is what cannot be asked when a search stays incomplete.
          onchainTraders: current
            ? []
            : onchain.slice(0, limit).map((trader) => ({
                ...identityOf(trader, viewer.origin),
                identityKind: 'onchain_trader',
                walletAddress: trader.wallet,
                sourceLabel: 'Polymarket trader',
                bio: null,
                stale: false,
                viewer: { isFollowing: followed?.has(trader.wallet) ?? false },
              })),
        },
        meta: {
          state: current ?? 'complete',
          queryKind: isAddress(query) ? 'wallet' : text.trim().startsWith('@') ? 'handle' : 'text',
        },
      });
    });
  });

  addLever(sandbox, {
    path: '/people-search',
    name: 'Disturb the search for people',
    about: 'From now on it finds only profiles of the app, or nothing at all, and says so.',
    fields: { mishap: field.oneOf('What happens', MISHAPS) },
    run({ mishap }) {
      // Stays in force for all later searches in this sandbox. Setting another mishap replaces it.
      disturbance(sandbox).current = mishap;
      return { message: `The search for people is ${mishap}.` };
    },
  });
  addLever(sandbox, {
    path: '/people-search',
    method: 'DELETE',
    name: 'Let the search for people go as usual',
    about: 'Ends the disturbance.',
    fields: {},
    run() {
      // Has no effect when nothing was disturbed, so it can be called at any time.
      disturbance(sandbox).current = undefined;
      return { message: 'The search for people goes as usual.' };
    },
  });
}
