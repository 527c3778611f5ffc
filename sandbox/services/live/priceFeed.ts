import type { Json } from '../../api.ts';
import { textsOf } from '../../api.ts';
import { addLever } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { CHAIN_TOKENS, type ChainToken } from '../../world/chains/tokens.ts';
import { dayChange, nativeToken, tokenPrice } from '../../world/tokens/catalogue.ts';
import { findStrayToken } from '../../world/tokens/strayTokens.ts';
import type { LiveFamily } from './liveFamily.ts';

const VERSION = 2;
const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';
const OLD_TICK_AGE_MS = 3_600_000;

/** The ids of a token's price: its asset key first. On Solana the bare mints are ids, too. */
function idsOf({ chain, asset }: ChainToken): string[] {
  if (asset !== 'native') return [`${chain}:token:${asset}`, ...(chain === 'solana' ? [asset] : [])];
  return [`${chain}:native`, ...(chain === 'solana' ? [nativeToken(chain).address, WRAPPED_SOL] : [])];
}

const PRICED = CHAIN_TOKENS.filter(({ chain, asset }) => findStrayToken(chain, asset)?.hasPrice !== false);

/** EVM addresses count in any letter case, and also bare. */
function tokenOfId(id: string): ChainToken | undefined {
  const wanted = id.replace(/0x[\da-f]{40}$/i, (address) => address.toLowerCase());
  return PRICED.find(
    (token) => idsOf(token).includes(wanted) || (wanted.startsWith('0x') && token.asset === wanted),
  );
}

function tickOf(assetId: string, token: ChainToken, at: number): Json {
  const aliases = idsOf(token).filter((id) => id !== assetId);
  const change = dayChange(token, at);
  return {
    assetId,
    ...(aliases.length > 0 && { aliases }),
    value: tokenPrice(token, at),
    // Prices of coins and of tokens come from two sources, which tell the change in their own ways.
    ...(token.asset === 'native'
      ? { priceChange24h: change }
      : { data: { priceChangePct24h: String(change) } }),
    timestamp: at,
  };
}

/** For each open connection, what sends it the prices of another moment. */
const replays = defineState(() => new Set<(at: number) => void>());

/** Token prices: all that were asked for at once, then each whenever it moves. Unknown ids are passed over. */
export const priceFeed: LiveFamily = (sandbox, { send, onTick, onClose }) => {
  let followed: { id: string; token: ChainToken; told?: number }[] = [];

  const sendTicks = (which: typeof followed, at: number) => {
    if (which.length === 0) return;
    send({ type: 'PRICE_TICK_BATCH', updates: which.map(({ id, token }) => tickOf(id, token, at)) });
  };
  const sendMoves = () => {
    const now = sandbox.now();
    const moved = followed.filter(({ token, told }) => tokenPrice(token, now) !== told);
    for (const one of moved) one.told = tokenPrice(one.token, now);
    sendTicks(moved, now);
  };
  const replay = (at: number) => sendTicks(followed, at);

  onTick(sendMoves);
  replays(sandbox).add(replay);
  onClose(() => replays(sandbox).delete(replay));
  return {
    SUBSCRIBE_PRICES({ version, assetIds }) {
      if (version !== VERSION) return;
      followed = [...new Set(textsOf(assetIds))].flatMap((id) => {
        const token = tokenOfId(id);
        return token ? [{ id, token }] : [];
      });
      sendMoves();
    },
    UNSUBSCRIBE_PRICES({ version }) {
      if (version === VERSION) followed = [];
    },
  };
};

export function priceFeedLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/prices/old-tick',
    name: 'Send old prices',
    about: 'Every app gets the token prices of an hour ago, after the newer ones that it already has.',
    fields: {},
    run() {
      for (const replay of replays(sandbox)) replay(sandbox.now() - OLD_TICK_AGE_MS);
      return { message: 'The old prices are sent.' };
    },
  });
}
