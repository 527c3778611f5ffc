import type { VenueCall } from '@sandbox/world/venue/safeTransactions.ts';
import { alterAnswers } from '@test/alterAnswers';
import { endTestApp } from '@test/testApp';
import { encodeFunctionData, erc20Abi, type Hex, maxUint256, parseAbi } from 'viem';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import type { CashOutAuthorization } from '@/core/predictions/cashOuts/cashOutRecords';
import { startCashingOut } from './cashingOut.fixture';

const REFUSAL = 'This request doesn’t match what you reviewed. Nothing was signed.';
const STRANGER = '0x3333333333333333333333333333333333333333';
const UNWRAP = parseAbi(['function unwrap(address asset, address to, uint256 amount)']);

type OfKind<Kind> = Extract<CashOutAuthorization, { kind: Kind }>;

/** Confirms a cash-out whose first authorization comes altered. */
async function cashOut(dollars: string, change: (asked: never) => void) {
  const screen = await startCashingOut();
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
  [
    'that asks for more money',
    (asked) => {
      asked.exactTransfer.amount = '75000000';
      withCalls((_, bridge) => [callOf('transfer', bridge, 75_000_000n)])(asked);
    },
  ],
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

// Cash on the exchange has to join the rest first.
test.each<[string, (asked: Send) => void]>([
  ['of more money', ({ action }) => void Object.assign(action, { amount: '116' })],
  [
    'that is something else',
    ({ eip712Types }) =>
      void Object.assign(eip712Types, {
        'HyperliquidTransaction:UsdSend': [{ name: 'agentAddress', type: 'address' }],
      }),
  ],
])('a move of cash from the exchange %s is not signed', async (_, change) => {
  const { flow, outcome } = await cashOut('100', change);
  expect(flow().error).toBe(REFUSAL);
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
