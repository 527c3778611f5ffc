/*
 * Ranks members who have holdings by profit or volume and serves the ranking in pages. Rows are
 * worked out on first request and kept in a snapshot per sandbox, so that pages read one after
 * another come from the same ranking. Names and pictures are not part of the snapshot but are
 * added for the viewer when a page is read. The levers change the state or replace the snapshot,
 * and the analyst board asks here whether boards are ready.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { numberOf, Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { MINUTE } from '../../../world/markets/catalogue/worldModel.ts';
import { PERIODS, recordOfMember, resultsOver } from '../../../world/social/callRecords.ts';
import { allMembers } from '../../../world/social/members.ts';
import { shownAuthor } from '../../../world/social/posts.ts';
import { rounded } from '../../../world/traders/records.ts';
import { done, routeOf, socialRoutes, viewerOf } from '../socialRoutes.ts';

/**
 * Maps the orderBy of the request to the field of Row that is sorted by.
 */
const ORDERS = { PNL: 'pnlUsd', VOL: 'volumeUsd' } as const;
/**
 * A snapshot is replaced by the first request that finds it this old.
 */
const STANDS_MS = 10 * MINUTE;

/**
 * Holds the id and not the profile, because what is shown of a member is worked out for whoever is
 * asking.
 */
interface Row {
  userId: string;
  pnlUsd: number;
  volumeUsd: number;
}

/** The boards as they were worked out at one moment: their pages fit together, whatever is traded meanwhile. */
interface Snapshot {
  /**
   * Sent out as observedAt, by which a reader can tell whether two pages belong to the same
   * snapshot.
   */
  at: number;
  /** By period and order, filled when first asked for. */
  boards: Map<string, readonly Row[]>;
}

const STATES = ['ready', 'warming', 'stale'] as const;
const state = defineState((): { snapshot?: Snapshot; current: (typeof STATES)[number] } => ({
  current: 'ready',
}));

function snapshotOf(sandbox: Sandbox): Snapshot {
  const { snapshot, current } = state(sandbox);
  const now = sandbox.now();
  // While stale, a snapshot is kept whatever its age. Otherwise one of nine minutes is reused and
  // one of ten is replaced. If none exists yet, a new one is made in either case.
  if (snapshot && (current === 'stale' || now - snapshot.at < STANDS_MS)) return snapshot;
  // Stored while still empty. rowsOf puts the boards into this same map later, so the object must
  // not be copied on the way.
  const fresh = { at: now, boards: new Map() };
  state(sandbox).snapshot = fresh;
  return fresh;
}

function rowsOf(sandbox: Sandbox, period: keyof typeof PERIODS, order: keyof typeof ORDERS): readonly Row[] {
  const { boards } = snapshotOf(sandbox);
  // Period and order together make the key, for instance WEEK/PNL, since the same members are
  // sorted differently for each pair.
  const known = boards.get(`${period}/${order}`);
  if (known) return known;
  const rows = allMembers(sandbox)
    .map((member) => ({ member, record: recordOfMember(sandbox, member) }))
    .filter(({ record }) => record.open.length + record.closed.length > 0)
    .map(({ member, record }) => {
      const { pnl, vol } = resultsOver(record, PERIODS[period]);
      // Rounded before sorting, so the order agrees with the figures on display.
      return { userId: member.userId, pnlUsd: rounded(pnl), volumeUsd: rounded(vol) };
    })
    .sort((one, other) => other[ORDERS[order]] - one[ORDERS[order]]);
  boards.set(`${period}/${order}`, rows);
  return rows;
}

/** False while boards are still being worked out. */
export const areBoardsReady = (sandbox: Sandbox): boolean => state(sandbox).current !== 'warming';

/** The ranking of the app's own traders. */
export function traderBoard(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.traderLeaderboard), (c) => {
      const viewer = viewerOf(sandbox, c);
      const { timePeriod = 'WEEK', orderBy = 'PNL' } = c.req.query();
      // Own keys only, so names inherited from Object are refused as well.
      if (!Object.hasOwn(PERIODS, timePeriod) || !Object.hasOwn(ORDERS, orderBy)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'This board is not offered.');
      }
      // Comes after the check of the parameters and before any rows are worked out, so warming up
      // does not create a snapshot.
      if (!areBoardsReady(sandbox)) {
        return done(c, { state: 'warming', stale: false, observedAt: null, entries: [], nextOffset: null });
      }
      const rows = rowsOf(sandbox, timePeriod as keyof typeof PERIODS, orderBy as keyof typeof ORDERS);
      const members = new Map(allMembers(sandbox).map((member) => [member.userId, member]));
      const offset = numberOf(c, 'offset', 0, 10_000);
      // A limit of 0 counts as 1, so that nextOffset moves on with every page.
      const next = offset + (numberOf(c, 'limit', 50, 100) || 1);
      // Gives -1 when nobody is signed in or the viewer has no row. rows[-1] is undefined, so the
      // viewer's figures then fall back to null.
      const own = rows.findIndex(({ userId }) => userId === viewer.person?.id);
      return done(c, {
        state: 'ready',
        stale: state(sandbox).current === 'stale',
        observedAt: new Date(snapshotOf(sandbox).at).toISOString(),
        entries: rows.slice(offset, next).flatMap(({ userId, ...results }, index) => {
          // A row whose member is no longer there is dropped, but ranks are taken from the
          // position in the snapshot, so the others keep theirs and a gap remains.
          const member = members.get(userId);
          if (!member) return [];
          return [{ rank: offset + index + 1, profile: shownAuthor(sandbox, member, viewer), ...results }];
        }),
        nextOffset: next < rows.length ? next : null,
        viewer: viewer.person
          ? {
              rank: own < 0 ? null : own + 1,
              pnlUsd: rows[own]?.pnlUsd ?? null,
              volumeUsd: rows[own]?.volumeUsd ?? null,
            }
          : null,
      });
    });
  });

  addLever(sandbox, {
    path: '/boards',
    name: 'Let the boards of traders warm up or grow old',
    about: 'Until they are ready again, they hold nothing, or stay as they are and say so.',
    fields: { state: field.oneOf('Boards', STATES) },
    run({ state: current }) {
      // The snapshot itself is left alone. Boards that go from warming back to ready show the
      // earlier ranking again if it is under ten minutes old.
      state(sandbox).current = current;
      return { message: `The boards are ${current}.` };
    },
  });
  addLever(sandbox, {
    path: '/boards/snapshot',
    name: 'Work the boards of traders out anew',
    about: 'Pages from before no longer fit to those that are read from now on.',
    fields: {},
    run() {
      const { snapshot } = state(sandbox);
      // Two snapshots never have the same name, however quickly they follow each other.
      state(sandbox).snapshot = { at: Math.max(sandbox.now(), (snapshot?.at ?? 0) + 1), boards: new Map() };
      return { message: 'There is a new snapshot.' };
    },
  });
}
