import { DEPOSITORY, depositCall } from '@sandbox/world/chains/evm/relayDepository.ts';
import { findUnnoticed, STRANGER, TOLD_TO_BRIDGE } from '@test/alterFields';
import { encodeFunctionData, erc20Abi, type Hex, maxUint256 } from 'viem';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { RELAY_CONTRACTS } from '@/core/wallet/secure/relay/relayContracts';
import { bridgePayment } from './bridgePayment';
import { POLYMARKET_CONTRACTS } from './polymarket';
import type { VenueWalletCall } from './walletCalls';

const WALLET = '0x2222222222222222222222222222222222222222';
const ADDRESS = '0x5555555555555555555555555555555555555555';
const { PUSD, CTF_EXCHANGE } = POLYMARKET_CONTRACTS;
const MOST = 2_500_000n;

const callOf = (to: string, data: string): VenueWalletCall => ({ to, data, value: '0' });
const cash = (functionName: 'approve' | 'transfer', to: Hex, amount = MOST) =>
  callOf(PUSD, encodeFunctionData({ abi: erc20Abi, functionName, args: [to, amount] }));
const taken = (contract: string) => callOf(contract, depositCall(PUSD, MOST, ADDRESS));

beforeEach(() => {
  // Contracts without any of the functions that are asked for.
  const node = { call: async () => '0x', hasCode: async () => true };
  jest.spyOn(polygonService, 'getOwnNode').mockReturnValue(node as never);
});

async function isSigned(calls: readonly VenueWalletCall[]): Promise<boolean> {
  const payment = bridgePayment({ subject: 'purchase', wallet: WALLET, most: MOST });
  const differences = await payment.compare(calls);
  return differences.every((one) => typeof one !== 'string');
}

test.each([
  ['address', [cash('transfer', ADDRESS)], ['other 0.data.1', 'less 0.data.2']],
  [
    'contract',
    [cash('approve', DEPOSITORY), taken(DEPOSITORY)],
    [
      'less 0.data.2',
      // Relay's own contract takes only from whoever calls it: what it was allowed stays there, unused.
      'other 1.to',
      // It can take no more than is approved, whoever it belongs to.
      ...TOLD_TO_BRIDGE,
      'other 0.data.1 and 1.to',
      'less 0.data.2 and 1.data.2',
    ],
  ],
])('of cash that goes to the bridge’s %s, only where it goes may differ', async (_, calls, harmless) => {
  const unnoticed = await findUnnoticed(calls, (change) => isSigned(change(calls) as VenueWalletCall[]));
  expect(unnoticed).toEqual(harmless);
});

const longer = ({ data, ...call }: VenueWalletCall) => ({ ...call, data: `${data}00` });

test.each<[string, VenueWalletCall[], boolean, boolean]>([
  [
    'with a contract that has no power over the wallet',
    [cash('approve', STRANGER), taken(STRANGER)],
    false,
    true,
  ],
  ['with an approval that nobody uses', [cash('approve', STRANGER)], false, false],
  ['with one for somebody else', [cash('approve', STRANGER), taken(DEPOSITORY)], false, false],
  ['with such a one in another form', [longer(cash('approve', STRANGER)), taken(DEPOSITORY)], false, false],
  ['with one that has no end', [cash('approve', DEPOSITORY, maxUint256), taken(DEPOSITORY)], false, false],
  ['twice', [cash('approve', DEPOSITORY), taken(DEPOSITORY), cash('transfer', ADDRESS, 1n)], false, false],
  ['by the venue’s exchange', [cash('approve', CTF_EXCHANGE), taken(CTF_EXCHANGE)], false, false],
  ['without an approval', [taken(DEPOSITORY)], false, false],
])(
  'paid %s: what is signed where the build names contracts, and where not',
  async (_, calls, ifNamed, ifNot) => {
    const list = RELAY_CONTRACTS as string[];
    const withoutNames = await isSigned(calls);
    list.push(DEPOSITORY);
    const withNames = await isSigned(calls);
    list.length = 0;
    expect([withNames, withoutNames]).toEqual([ifNamed, ifNot]);
  },
);
