import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { encodeTransfer, readTokenBalance } from '@/core/chains/evm/abi';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS, polygonService } from '@/core/chains/evm/PolygonService';
import { messageOf } from '@/core/errorMessage';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { HttpMethod } from '@/core/predictions/transport/PredictionsTransport';
import { isRecord, readText } from '@/core/records';
import { FilledText, maybe, validItems } from '@/core/schemas';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { confirmSubmittedTransaction } from '@/features/send/pending/confirmTransaction';
import { t } from '@/ui/language';

// People who traded in earlier days did so from a Safe. What is left in it moves into the wallet that they trade from
// now, by transactions that the backend prepares and relays. The device only signs them.

const POSITIONS = '/predictions/polymarket/legacy-safe/positions';
const CONFIRMATION_MS = 20_000;

export const polymarketSafeMigrationQueryKeys = {
  legacyPositions: ['polymarket', 'legacy-safe', 'positions'] as const,
  legacyPositionsForSafe: (safe?: string | null) =>
    ['polymarket', 'legacy-safe', 'positions', safe ?? 'unknown'] as const,
};

const Text = maybe(v.string());

const LegacyPosition = v.looseObject({
  tokenId: FilledText,
  transferable: v.fallback(v.boolean(), false),
  marketTitle: Text,
  outcome: Text,
  size: maybe(v.number()),
  value: maybe(v.number()),
});
export type LegacyPosition = v.InferOutput<typeof LegacyPosition>;

const LegacyPositions = v.object({ positions: validItems(LegacyPosition) });

const Nonce = v.pipe(v.union([v.number(), v.bigint(), FilledText]), v.transform(String));
const Prepared = v.object({ hashToSign: FilledText, safeTransaction: v.object({ nonce: Nonce }) });

/**
 * How far a move has come. "pending": everything was sent, but not all of it is confirmed. "unknown": an answer was
 * lost, and nothing after it was tried.
 */
export type MoveState = 'confirmed' | 'pending' | 'unknown';

interface Move {
  state: MoveState;
  txHashes: string[];
}

async function request<Answer>(method: HttpMethod, path: string, body?: object): Promise<Answer> {
  try {
    // What is executed must never be sent twice.
    const refreshOnUnauthorized = !path.endsWith('/execute');
    return await getPredictionsClient().request<Answer>(method, path, { body, refreshOnUnauthorized });
  } catch (error) {
    const failed = t('oldSafe.error.request', 'Polymarket Safe migration request failed');
    throw new Error(messageOf(error) ?? failed, { cause: error });
  }
}

export async function getPolymarketLegacySafePositions(): Promise<LegacyPosition[]> {
  return v.parse(LegacyPositions, await request('GET', POSITIONS)).positions;
}

/** Moves positions out of the old Safe, one after another. The first that fails ends it; those before it have moved. */
export async function movePolymarketLegacySafePositionsToDepositWallet({
  sdk,
  positions,
  tokenIds,
}: {
  sdk: NuvraSDK | null;
  /** Read anew unless given. */
  positions?: readonly LegacyPosition[];
  /** Only these of them. */
  tokenIds?: readonly string[];
}): Promise<Move & { positionsMoved: unknown[] }> {
  if (!sdk) throw new Error('SDK not ready');
  const owner = noteOwner();
  const all = positions ?? (await owner.settle(getPolymarketLegacySafePositions()));
  const wanted = all.filter(
    ({ tokenId, transferable }) => transferable && (!tokenIds || tokenIds.includes(tokenId)),
  );
  if (wanted.length === 0)
    throw new Error(t('oldSafe.error.noPositions', 'No transferable old Safe positions found.'));
  const account = await owner.settle(getAccount());
  const positionsMoved: unknown[] = [];
  const move = await moveInTurn(
    owner,
    wanted.map((position) => async () => {
      const { tokenId } = position;
      const prepared = await owner.settle(request('POST', `${POSITIONS}/transfer/typed-data`, { tokenId }));
      const signed = await sign(
        account,
        owner,
        prepared,
        'Position transfer typed-data missing hash or nonce',
      );
      return async () => {
        const answer = await request('POST', `${POSITIONS}/transfer/execute`, { tokenId, ...signed });
        const hash = readHash(answer, 'Position transfer did not return a hash');
        positionsMoved.push((isRecord(answer) && answer.position) || position);
        return hash;
      };
    }),
  );
  return { ...move, positionsMoved };
}

/** Moves the dollars of the old Safe, both kinds of them, into the deposit wallet. */
export async function movePolymarketSafeFundsToDepositWallet({
  sdk,
  sourceSafeAddress,
  targetDepositAddress,
}: {
  sdk: NuvraSDK | null;
  sourceSafeAddress: string;
  targetDepositAddress: string;
}): Promise<Move & { pusdMovedRaw: bigint; usdceMovedRaw: bigint }> {
  if (!sdk) throw new Error('SDK not ready');
  const owner = noteOwner();
  // Each by itself: read together, one that fails would count as 0 and stay behind.
  const [pusd, usdce] = await owner.settle(
    Promise.all([
      readTokenBalance(polygonService.getProvider(), sourceSafeAddress, POLYGON_PUSD_ADDRESS),
      readTokenBalance(polygonService.getProvider(), sourceSafeAddress, POLYGON_USDC_ADDRESS),
    ]),
  );
  const balances = [
    { token: POLYGON_PUSD_ADDRESS, amount: pusd },
    { token: POLYGON_USDC_ADDRESS, amount: usdce },
  ].filter(({ amount }) => amount > 0n);
  if (balances.length === 0)
    throw new Error(t('oldSafe.error.noFunds', 'No pUSD or USDC.e found in the old Safe.'));
  const account = await owner.settle(getAccount());
  const move = await moveInTurn(
    owner,
    balances.map(({ token, amount }) => async () => {
      const data = await encodeTransfer(targetDepositAddress, amount);
      const call = { to: token, data, value: '0', proxyAddress: sourceSafeAddress };
      const prepared = await owner.settle(sdk.predictionMarkets.getSafeTransactionTypedData(call));
      const signed = await sign(account, owner, prepared, 'Move typed-data missing hash or nonce');
      return async () =>
        readHash(
          await sdk.predictionMarkets.executeSafeTransaction({ ...call, ...signed }),
          'Move transaction did not return a hash',
        );
    }),
  );
  return { ...move, pusdMovedRaw: pusd, usdceMovedRaw: usdce };
}

/** Prepares and signs one transaction; what it gives sends it, and tells its hash. */
type Step = () => Promise<() => Promise<string>>;

/** Each transaction is prepared only when the one before it is confirmed, or has had its time. */
async function moveInTurn(owner: WorkOwner, steps: readonly Step[]): Promise<Move> {
  const txHashes: string[] = [];
  let state: MoveState = 'confirmed';
  for (const prepare of steps) {
    const send = await owner.settle(prepare());
    let hash: string;
    try {
      hash = await owner.settle(send());
    } catch (error) {
      if (!isLostAnswer(error)) throw error;
      return { state: 'unknown', txHashes };
    }
    txHashes.push(hash);
    const outcome = await owner.settle(
      confirmSubmittedTransaction('polygon', hash, { timeoutMs: CONFIRMATION_MS }),
    );
    if (outcome === 'failed') throw new Error(t('oldSafe.error.onChain', 'Move transaction failed on-chain'));
    if (outcome === 'unknown') state = 'pending';
  }
  return { state, txHashes };
}

/** Only a refusal says that nothing was sent on. Both clients write down the status of an answer; 0 is for none. */
function isLostAnswer(error: unknown): boolean {
  const failure = error instanceof Error && error.cause !== undefined ? error.cause : error;
  const status = isRecord(failure) ? failure.status : undefined;
  return typeof status === 'number' && (status < 400 || status === 408 || status >= 500);
}

/** The signed-in person's own wallet, which owns the Safe. */
const getAccount = (): Promise<EvmAccount> =>
  secureCoreService.getEvmAccountForSigning(
    { reason: 'transaction' },
    useAuthStore.getState().user?.bnbWallet || undefined,
  );

async function sign(
  account: EvmAccount,
  owner: WorkOwner,
  prepared: unknown,
  complaint: string,
): Promise<{ signature: string; nonce: string }> {
  const read = v.safeParse(Prepared, prepared);
  if (!read.success) throw new Error(complaint);
  const { hashToSign, safeTransaction } = read.output;
  const signature = await owner.settle(
    account.signMessage({ message: { raw: hashToSign as `0x${string}` } }),
  );
  return { signature, nonce: safeTransaction.nonce };
}

function readHash(answer: unknown, complaint: string): string {
  const hash = isRecord(answer) ? readText(answer.hash) : undefined;
  if (!hash) throw new Error(complaint);
  return hash;
}
