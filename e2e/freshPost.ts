import type { Sandbox } from '../sandbox/sandbox.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { tradingQuote } from '../sandbox/world/markets/quotes.ts';
import { crowdMembers } from '../sandbox/world/social/members.ts';
import type { Post } from '../sandbox/world/social/postModel.ts';
import { publishPost } from '../sandbox/world/social/posts.ts';

/** Somebody tells that they have bought "Yes" just now. */
export function publishYes(sandbox: Sandbox): Post {
  const market = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
  const at = sandbox.now();
  return publishPost(sandbox, {
    authorId: crowdMembers()[0]?.userId ?? '',
    source: 'a fresh trade',
    createdAt: at,
    executedAt: at,
    market,
    outcome: 0,
    price: tradingQuote(market, at).price,
    trade: { action: 'BUY', shares: 800, hash: '0x1' },
    commentary: 'The queues reach around the block.',
    visibility: 'public',
    sizeVisibility: 'exact',
  }).post;
}
