import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { encodeMultiTokenTransfer, encodeTransfer, readTokenBalance } from '@/core/chains/evm/abi';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS, polygonService } from '@/core/chains/evm/PolygonService';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { readSafeNonce, reviewSafeHash } from '@/core/chains/venue/safeTransactions';
import type { VenueWalletCall } from '@/core/chains/venue/walletCalls';
import { describeCall, type ReviewedCalls, theseCalls } from '@/core/chains/venue/walletReviews';
import { isRecord, readText } from '@/core/records';
import { findRefused, provesNothingMoved } from '@/core/refusals';
import { FilledText } from '@/core/schemas';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import {
  getPolymarketLegacySafePositions,
  LEGACY_SAFE_POSITIONS,
  type LegacyPosition,
  requestSafeMigration,
} from '@/core/trading/setup/oldSafe';
import { readStoredWallets } from '@/core/trading/setup/storedWallets';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { t } from '@/ui/language';
import { confirmSubmittedTransaction } from '../relay/confirmTransaction';

// People who traded in earlier days did so from a Safe. What is left in it moves into the wallet that they trade from
// now, by transactions that the backend prepares and relays. The device only signs them.

const CONFIRMATION_MS = 20_000;

const Nonce = v.pipe(v.union([v.number(), v.bigint(), FilledText]), v.transform(String));
const Prepared = v.object({ hashToSign: FilledText, safeTransaction: v.looseObject({ nonce: Nonce }) });

/**
 * How far a move has come. "pending": everything was sent, but not all of it is confirmed. "unknown": an answer was
 * lost, and nothing after it was tried.
 */
export type MoveState = 'confirmed' | 'pending' | 'unknown';

interface Move {
  state: MoveState;
  txHashes: string[];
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
    readStoredWallets(useAuthStore.getState().user).legacySafe,
    wanted.map((position) => async () => {
      const { tokenId } = position;
      const prepared = await owner.settle(
        requestSafeMigration('POST', `${LEGACY_SAFE_POSITIONS}/transfer/typed-data`, { tokenId }),
      );
      const signed = await sign(
        account,
        owner,
        prepared,
        await owner.settle(positionTransfer(position)),
        'Position transfer typed-data missing hash or nonce',
      );
      return {
        nonce: signed.nonce,
        async send() {
          const answer = await requestSafeMigration('POST', `${LEGACY_SAFE_POSITIONS}/transfer/execute`, {
            tokenId,
            ...signed,
          });
          const hash = readHash(answer, 'Position transfer did not return a hash');
          positionsMoved.push((isRecord(answer) && answer.position) || position);
          return hash;
        },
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
    sourceSafeAddress,
    balances.map(({ token, amount }) => async () => {
      const data = await encodeTransfer(targetDepositAddress, amount);
      const call = { to: token, data, value: '0', proxyAddress: sourceSafeAddress };
      const prepared = await owner.settle(sdk.predictionMarkets.getSafeTransactionTypedData(call));
      const reviewed = theseCalls('move of cash', sourceSafeAddress, [call]);
      const signed = await sign(account, owner, prepared, reviewed, 'Move typed-data missing hash or nonce');
      return {
        nonce: signed.nonce,
        send: async () =>
          readHash(
            await sdk.predictionMarkets.executeSafeTransaction({ ...call, ...signed }),
            'Move transaction did not return a hash',
          ),
      };
    }),
  );
  return { ...move, pusdMovedRaw: pusd, usdceMovedRaw: usdce };
}

/** Prepares and signs one transaction of the Safe. */
type Step = () => Promise<{
  nonce: string;
  /** Tells its hash. */
  send(): Promise<string>;
}>;

/** Each transaction is prepared only when the one before it is confirmed, or has had its time. */
async function moveInTurn(owner: WorkOwner, safe: string | undefined, steps: readonly Step[]): Promise<Move> {
  const txHashes: string[] = [];
  let state: MoveState = 'confirmed';
  for (const prepare of steps) {
    const { nonce, send } = await owner.settle(prepare());
    let hash: string;
    try {
      hash = await owner.settle(send());
    } catch (error) {
      if (!isLostAnswer(error) && (await owner.settle(isSurelyRefused(safe, nonce)))) throw error;
      return { state: 'unknown', txHashes };
    }
    txHashes.push(hash);
    const outcome = await owner.settle(
      confirmSubmittedTransaction('polygon', hash, { timeoutMs: CONFIRMATION_MS }),
    );
    if (outcome === 'failed' && !(await owner.settle(hasUsed(safe, nonce)))) {
      throw new Error(t('oldSafe.error.onChain', 'Move transaction failed on-chain'));
    }
    if (outcome === 'unknown') state = 'pending';
  }
  return { state, txHashes };
}

/** Both clients write down the status of an answer; 0 is for none. */
function isLostAnswer(error: unknown): boolean {
  const failure = error instanceof Error && error.cause !== undefined ? error.cause : error;
  return isRecord(failure) && typeof failure.status === 'number' && !provesNothingMoved(failure);
}

/** The network may have sent a move twice. Then the chain undoes the second one, and the first has used the nonce. */
async function hasUsed(safe: string | undefined, nonce: string): Promise<boolean> {
  const next = safe && (await readSafeNonce(safe).catch(() => undefined));
  return Boolean(next) && BigInt(next || 0) > BigInt(nonce);
}

/** Five blocks of Polygon. */
const LAG_MS = 10_000;

/** The second copy may also be refused at once, for whatever reason. Then the first uses the nonce in one of the next blocks. */
async function isSurelyRefused(safe = '', nonce: string): Promise<boolean> {
  const readUse = async () => (BigInt((await readSafeNonce(safe)) ?? 0) > BigInt(nonce) ? nonce : undefined);
  return (await findRefused(readUse, LAG_MS)).kind === 'not there';
}

/** The signed-in person's own wallet, which owns the Safe. */
const getAccount = (): Promise<EvmAccount> =>
  secureCoreService.getEvmAccountForSigning(
    { reason: 'transaction' },
    useAuthStore.getState().user?.bnbWallet || undefined,
  );

/** All shares of one outcome, on their way from the old Safe into the wallet that the person trades from now. */
async function positionTransfer({ tokenId, size = 0 }: LegacyPosition): Promise<ReviewedCalls> {
  const { legacySafe = '', depositWallet = '' } = readStoredWallets(useAuthStore.getState().user);
  const callFor = async (shares: bigint) => ({
    to: POLYMARKET_CONTRACTS.CONDITIONAL_TOKENS,
    data: await encodeMultiTokenTransfer(legacySafe, depositWallet, tokenId, shares),
    value: '0',
  });
  const all = await callFor(await polygonService.getOutcomeShares(legacySafe, tokenId));
  const withoutShares = ({ to, data, value }: VenueWalletCall) =>
    [to, data.slice(0, 202), data.slice(266), value].join().toLowerCase();
  return {
    subject: 'move of a position',
    wallet: legacySafe,
    compare: (calls) => calls.map((call) => withoutShares(call) !== withoutShares(all) && describeCall(call)),
    // The backend may count the shares by the size that it shows, which is rounded.
    known: [[all], [await callFor(BigInt(Math.floor(size * 1e6)))]],
  };
}

async function sign(
  account: EvmAccount,
  owner: WorkOwner,
  prepared: unknown,
  reviewed: ReviewedCalls,
  complaint: string,
): Promise<{ signature: string; nonce: string }> {
  const read = v.safeParse(Prepared, prepared);
  if (!read.success) throw new Error(complaint);
  const { hashToSign, safeTransaction } = read.output;
  const signature = await owner.settle(
    account.signMessage(
      { message: { raw: hashToSign as `0x${string}` } },
      // Whatever it moves, and however late, stays the person's own.
      reviewSafeHash(reviewed, safeTransaction, { mayWait: true }),
    ),
  );
  return { signature, nonce: safeTransaction.nonce };
}

function readHash(answer: unknown, complaint: string): string {
  const hash = isRecord(answer) ? readText(answer.hash) : undefined;
  if (!hash) throw new Error(complaint);
  return hash;
}
