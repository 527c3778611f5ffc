import type { Arrangement } from '@sandbox/world/hyperliquid/arrange.ts';
import type { VenueCall } from '@sandbox/world/venue/safeTransactions.ts';
import { alterAnswers } from '@test/alterAnswers';
import { findUnnoticed } from '@test/alterFields';
import { endTestApp } from '@test/testApp';
import { encodeFunctionData, erc20Abi, type Hex, maxUint256, parseAbi } from 'viem';
import {
  type DepositWalletTypedData,
  normalizeDepositWalletTypedData,
} from '@/core/chains/venue/depositWallet';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import type { CashOutAuthorization, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import type { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { startCashingOut } from './cashingOut.fixture';
import { type CashOutRun, executeCashOut } from './executeCashOut';

const REFUSAL = 'This request doesn’t match what you reviewed. Nothing was signed.';
const STRANGER = '0x3333333333333333333333333333333333333333';
const UNWRAP = parseAbi(['function unwrap(address asset, address to, uint256 amount)']);

type OfKind<Kind> = Extract<CashOutAuthorization, { kind: Kind }>;

/** Confirms a cash-out whose first authorization comes altered. */
async function cashOut(dollars: string, change: (asked: never) => void, exchange?: Arrangement) {
  const screen = await startCashingOut({ habits: [], exchange });
  const before = screen.cash();
  const wallet = alterAnswers(/\/funding\/cash-outs(\/[^/]+\/authorization)?$/, (answer) => {
    if (answer.authorization) change(answer.authorization as never);
    return answer;
  });
  await screen.cashOut(dollars);
  return { ...screen, outcome: { signatures: wallet.signatures(), paid: before - screen.cash() } };
}

type Transfer = OfKind<'polymarket_source_transfer'>;
const callOf = (functionName: 'transfer' | 'approve', to: string, amount: bigint): VenueCall => ({
  target: POLYMARKET_CONTRACTS.PUSD,
  value: '0',
  data: encodeFunctionData({ abi: erc20Abi, functionName, args: [to as Hex, amount] }),
});
const withCalls =
  (choose: (asked: VenueCall, bridge: string) => VenueCall[]) =>
  ({ typedData: { message }, exactTransfer }: Transfer): void => {
    const [asked] = (message?.calls ?? []) as VenueCall[];
    if (message && asked) message.calls = choose(asked, exactTransfer.toAddress);
  };

test.each<[string, (asked: Transfer) => void]>([
  ['to another receiver', withCalls(() => [callOf('transfer', STRANGER, 50_000_000n)])],
  ['of more money', withCalls((_, bridge) => [callOf('transfer', bridge, 75_000_000n)])],
  ['with an approval beside it', withCalls((asked) => [asked, callOf('approve', STRANGER, maxUint256)])],
  ['of another token', withCalls((asked) => [{ ...asked, target: STRANGER }])],
  ['with another transfer', withCalls((asked) => [asked, callOf('transfer', STRANGER, 1n)])],
  [
    'of another wallet',
    ({ typedData }) => void Object.assign(typedData.domain ?? {}, { verifyingContract: STRANGER }),
  ],
])('a cash-out %s is not signed, and says so', async (_, change) => {
  const { flow, outcome } = await cashOut('50', change);
  expect(flow().error).toBe(REFUSAL);
  expect(outcome).toEqual({ signatures: 0, paid: 0n });
});

type Send = OfKind<'hip4_send_asset'>;

/** Of whoever has only paid in, and of whoever has traded. */
const [STANDARD, UNIFIED]: Arrangement[] = [{ spot: '0', perps: '40' }, { abstraction: 'unifiedAccount' }];
const signing = (change: object) => (asked: Send) => void Object.assign(asked.action, change);

// Cash on the exchange has to join the rest first.
test.each<[string, Arrangement | undefined, (asked: Send) => void]>([
  [
    'that is something else',
    STANDARD,
    ({ eip712Types }) =>
      void Object.assign(eip712Types, {
        'HyperliquidTransaction:UsdSend': [{ name: 'agentAddress', type: 'address' }],
      }),
  ],
  ['of another token', UNIFIED, signing({ token: 'HYPE:0x0d01dc56dcaaca66ad901c959b4011ec' })],
  ['out of another account', UNIFIED, signing({ fromSubAccount: STRANGER })],
  ['out of perps, which the exchange would refuse,', UNIFIED, signing({ sourceDex: '' })],
])('a move of cash from the exchange %s is not signed', async (_, exchange, change) => {
  const { flow, outcome } = await cashOut('100', change, exchange);
  expect(flow().error).toBe(REFUSAL);
  expect(outcome).toEqual({ signatures: 0, paid: 0n });
});

test.each<[string, string, number, (asked: never) => void]>([
  [
    'the venue',
    '50',
    75,
    (asked: Transfer) => {
      asked.exactTransfer.amount = '75000000';
      withCalls((_, bridge) => [callOf('transfer', bridge, 75_000_000n)])(asked);
    },
  ],
  ['the exchange', '100', 116, ({ action }: Send) => void Object.assign(action, { amount: '116' })],
])('a cash-out that asks for more money on %s waits for somebody who reads how much', async (...row) => {
  const [, dollars, toConfirm, change] = row;
  const { flow, outcome } = await cashOut(dollars, change);
  expect(flow()).toMatchObject({ error: undefined, toConfirm });
  expect(outcome).toEqual({ signatures: 0, paid: 0n });
});

test('a cash-out is signed in whatever letters it comes, and when the cash becomes older dollars first', async () => {
  const inCapitals = withCalls((asked) => [{ ...asked, data: `0x${asked.data.slice(2).toUpperCase()}` }]);
  const { flow, reach } = await cashOut('50', inCapitals);
  expect(flow().error).toBeUndefined();
  await reach('choose_payout');
  await endTestApp();

  const asOlderDollars = await cashOut('50', (asked: Transfer) => {
    const { exactTransfer, depositWalletAddress: wallet } = asked;
    const { COLLATERAL_OFFRAMP, USDCE } = POLYMARKET_CONTRACTS;
    const args = [USDCE, wallet as Hex, BigInt(exactTransfer.amount)] as const;
    const unwrap = {
      target: COLLATERAL_OFFRAMP,
      value: '0',
      data: encodeFunctionData({ abi: UNWRAP, args }),
    };
    withCalls((transfer) => [unwrap, { ...transfer, target: USDCE }])(asked);
  });
  expect(asOlderDollars.outcome.signatures).toBe(1);
});

/** A later nonce changes nothing: a batch runs out before. The bridge's address only the answer knows. */
const OF_TRANSFERS = [
  'other kind',
  'other authorizationId',
  'more typedData.message.nonce',
  'less typedData.message.nonce',
  'less typedData.message.deadline',
  'less typedData.message.calls.0.data.2',
  'other ownerAddress',
  'other depositWalletAddress',
  'more nonce',
  'less nonce',
  'more deadline',
  'less deadline',
  'more typedData.message.nonce and nonce',
  'less typedData.message.nonce and nonce',
  'less typedData.message.deadline and deadline',
  'other typedData.message.calls.0.data.1 and exactTransfer.toAddress',
];
/** More may move within the exchange's account than the rest needs, but never more than was confirmed. */
const OF_SENDS = [
  'other authorizationId',
  'other action.type',
  'other action.hyperliquidChain',
  'other action.destination',
  'more action.amount',
  'less action.amount',
  'less action.time',
  'more nonce',
  'less nonce',
];
const OF_ASSETS = OF_SENDS.flatMap((change) => {
  if (change === 'less action.time') return ['less action.nonce'];
  return change === 'other action.destination' ? [change, 'other action.destinationDex'] : [change];
}).concat('less action.nonce and nonce');

test.each<[string, string, string[], Arrangement?]>([
  ['polymarket_source_transfer', '50', OF_TRANSFERS],
  ['hip4_send_asset', '100', OF_SENDS, STANDARD],
  ['hip4_send_asset', '100', OF_ASSETS, UNIFIED],
])('of what a cash-out asks to be signed (%s), nothing else may differ', async (...row) => {
  const [kind, dollars, unnoticed, exchange] = row;
  let honest: CashOutAuthorization | undefined;
  const keep = (asked: CashOutAuthorization) => {
    honest ??= structuredClone(asked);
  };
  const { person } = await cashOut(dollars, keep, exchange);
  expect(honest?.kind).toBe(kind);
  const amount = String(Number(dollars) * 1e6);
  async function isSigned(change: (asked: unknown) => unknown) {
    let isAsked = false;
    const sign = async (data: TypedDataRecord, _: string, review: Review<TypedDataToSign>) => {
      await review.pass(normalizeDepositWalletTypedData(data as DepositWalletTypedData));
      isAsked = true;
      throw new Error('cancelled');
    };
    const request = { cashOutId: 'altered', amount, source: 'cash', fiatCurrency: 'USD' } as const;
    const cashOut = { cashOutId: 'altered', active: true, request } as object as CashOutStatus;
    const authorization = change(honest) as CashOutAuthorization;
    await executeCashOut({
      account: 'altered',
      ownerAddress: person.evm,
      request,
      client: { createCashOut: async () => ({ cashOut, authorization }) } as unknown as CashOutRun['client'],
      signers: { signTransfer: sign, signConsolidation: sign },
      observe: () => undefined,
      isActive: () => true,
    }).catch(() => undefined);
    return isAsked;
  }
  expect(await findUnnoticed(honest, isSigned)).toEqual(unnoticed);
});
