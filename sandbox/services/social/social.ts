/*
 * Puts the social backend together by calling each of its parts once with the same sandbox. The
 * parts share nothing here but that sandbox, and what they return is ignored.
 */
import type { Sandbox } from '../../sandbox.ts';
import { analystBoard } from './boards/analystBoard.ts';
import { publicRecords } from './boards/publicRecords.ts';
import { traderBoard } from './boards/traderBoard.ts';
import { catalysts } from './catalysts/catalysts.ts';
import { contributions } from './catalysts/contributions.ts';
import { counterSignalReviews } from './catalysts/counterSignals.ts';
import { morningDigest } from './digest.ts';
import { feed } from './feed.ts';
import { guilds } from './guilds/guilds.ts';
import { ownAccount } from './ownAccount.ts';
import { profiles } from './people/profiles.ts';
import { search } from './people/search.ts';
import { walletFollows } from './people/walletFollows.ts';
import { posts } from './posts.ts';
import { theses } from './theses.ts';

/**
 * They are called in this order. A new part has to be added here as a function that takes the
 * sandbox; importing it alone does not call it.
 */
const PARTS = [
  ownAccount,
  morningDigest,
  feed,
  posts,
  theses,
  profiles,
  search,
  walletFollows,
  publicRecords,
  traderBoard,
  analystBoard,
  catalysts,
  counterSignalReviews,
  contributions,
  guilds,
];

/** The social backend. */
export function social(sandbox: Sandbox): void {
  for (const part of PARTS) part(sandbox);
}
