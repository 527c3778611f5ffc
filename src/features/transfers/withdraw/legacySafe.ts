import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { encodeMultiTokenTransfer, encodeTransfer, readTokenBalance } from '@/core/chains/evm/abi';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS, polygonService } from '@/core/chains/evm/PolygonService';
import { isWalletBusy, repeatWhileBusy } from '@/core/chains/venue/busyWallet';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { isSurelyUndone } from '@/core/chains/venue/refusedBatches';
import { readSafeNonce, reviewSafeHash } from '@/core/chains/venue/safeTransactions';
import type { VenueWalletCall } from '@/core/chains/venue/walletCalls';
import { describeCall, type ReviewedCalls, theseCalls } from '@/core/chains/venue/walletReviews';
import { isRecord, readText } from '@/core/records';
import { provesNothingMoved } from '@/core/refusals';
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
  const { legacySafe: safe = '' } = readStoredWallets(useAuthStore.getState().user);
  const move = await moveInTurn(
    owner,
    safe,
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
        hasMoved: async () => (await polygonService.getOutcomeShares(safe, tokenId)) === 0n,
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
        hasMoved: async () =>
          (await readTokenBalance(polygonService.getProvider(), sourceSafeAddress, token)) < amount,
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
  /** Whether what it moves has left the Safe. */
  hasMoved(): Promise<boolean>;
  /** Tells its hash. */
  send(): Promise<string>;
}>;

/** Each transaction is prepared only when the one before it is confirmed, or has had its time. */
async function moveInTurn(owner: WorkOwner, safe: string, steps: readonly Step[]): Promise<Move> {
  const txHashes: string[] = [];
  let state: MoveState = 'confirmed';
  for (const prepare of steps) {
    const sent = await repeatWhileBusy(async () => {
      const { nonce, hasMoved, send } = await owner.settle(prepare());
      try {
        return { nonce, hash: await owner.settle(send()) };
      } catch (error) {
        const isRefused = isWalletBusy(error) || !isLostAnswer(error);
        // A second copy may be refused at once, for whatever reason, while the first still waits for its block.
        const lookUp = () => isSurelyUndone({ wallet: safe, nonce }, hasMoved);
        if (isRefused && (await owner.settle(lookUp()))) throw error;
        return undefined;
      }
    });
    if (!sent) return { state: 'unknown', txHashes };
    const { nonce, hash } = sent;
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
async function hasUsed(safe: string, nonce: string): Promise<boolean> {
  const next = await readSafeNonce(safe).catch(() => undefined);
  return Boolean(next) && BigInt(next || 0) > BigInt(nonce);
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
