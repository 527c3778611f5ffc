import { PREDICTION_CONDITION_SETTLEMENT_MANIFEST } from '@/core/predictions/accounts/accountOperations';
import { POLYMARKET_CONTRACTS } from './polymarket';
import type { VenueWalletCall } from './walletCalls';

const { PUSD, CONDITIONAL_TOKENS, POSITION_MANAGER, ...VENUE } = POLYMARKET_CONTRACTS;
const { ROUTER, EXCHANGE_V3, AUTO_REDEEMER } = VENUE;
const { collateralAdapterAddress, negRiskCollateralAdapterAddress } =
  PREDICTION_CONDITION_SETTLEMENT_MANIFEST;
const TRADERS = [
  VENUE.CTF_EXCHANGE,
  VENUE.NEG_RISK_EXCHANGE,
  collateralAdapterAddress,
  negRiskCollateralAdapterAddress,
] as const;

/** The venue wants these since the autumn of 2026. Some backends don't ask for them yet. */
const LATEST: readonly string[] = [VENUE.BINARY_MODULE, VENUE.NEG_RISK_MODULE];

/** What the venue wants every trading wallet to approve, in its own order: who may take what is held where. */
const WANTED: readonly (readonly [holder: string, takers: readonly string[]])[] = [
  [PUSD, [...TRADERS, ROUTER, EXCHANGE_V3, VENUE.PERPS_DEPOSIT]],
  [CONDITIONAL_TOKENS, [...TRADERS, AUTO_REDEEMER, ...LATEST]],
  [POSITION_MANAGER, [ROUTER, EXCHANGE_V3, AUTO_REDEEMER]],
];

const WITHOUT_LIMIT = 2n ** 256n - 1n;
/** `approve` and `allowance` of cash, `setApprovalForAll` and `isApprovedForAll` of shares. */
const OF_CASH = { approve: '0x095ea7b3', read: '0xdd62ed3e', all: WITHOUT_LIMIT };
const OF_SHARES = { approve: '0xa22cb465', read: '0xe985e9c5', all: 1n };

const word = (value: string | bigint): string => BigInt(value).toString(16).padStart(64, '0');

/**
 * The batches by which a wallet can approve what it has not approved yet. Nobody knows what the venue makes of an allowance that has
 * a limit, or whether it leaves out what is there.
 */
export async function findMissingApprovals(wallet: string): Promise<VenueWalletCall[][]> {
  const wanted = WANTED.flatMap(([to, takers]) => {
    const { approve, read, all } = to === PUSD ? OF_CASH : OF_SHARES;
    return takers.map((taker) => ({
      taker,
      call: { to, data: `${approve}${word(taker)}${word(all)}`, value: '0' },
      question: { to, data: `${read}${word(wallet)}${word(taker)}` },
      all,
    }));
  });
  const [{ polygonService }, { askTogether }] = await Promise.all([
    import('../evm/PolygonService'),
    import('../evm/abi'),
  ]);
  const allowances = await askTogether(
    polygonService.getOwnNode(),
    wanted.map(({ question }) => question),
  );
  const listThose = (isMissing: (allowed: bigint, all: bigint) => boolean) => {
    const missing = wanted.filter(({ all }, index) => isMissing(allowances[index] ?? 0n, all));
    const earlier = missing.filter(({ taker }) => !LATEST.includes(taker));
    return [missing, earlier].map((those) => those.map(({ call }) => call));
  };
  return [
    ...listThose((allowed, all) => allowed < all),
    ...listThose((allowed) => allowed === 0n),
    ...listThose(() => true),
  ];
}
