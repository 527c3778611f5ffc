/*
 * Pins down which route each way of moving cash opens, and with which parameters. The first table
 * calls the open functions with the router's `push` replaced; the others exercise the parameters
 * alone, first built and read back, then read from input as a link might carry it.
 */
import { router } from 'expo-router';
import { openCashOut, openPredictionWithdraw } from '@/features/transfers/entry/cashOutRoutes';
import { openDepositFlow, openPredictFunding, openPredictionDeposit } from './fundingRoutes';
import {
  buildFundingTransferRouteParams,
  type FundingTransferRequest,
  resolveFundingTransferRequest,
} from './fundingTransferParams';

const [DEPOSIT, TRANSFER] = ['/funding/deposit', '/transfer-action'];
const deposit = { flow: 'prediction-deposit' };

// Empty strings count as left out, while chain id 0 is kept and sent as `'0'`. An unknown platform
// is dropped, but its token still leads to the transfer screen. The plain deposits expect no
// linked account to be selected, since one would be sent to its own funding instead.
test.each<[string, () => void, string, object]>([
  ['the deposit screen', openDepositFlow, DEPOSIT, {}],
  [
    'its method',
    () => openDepositFlow({ destination: '', method: 'transfer' }),
    DEPOSIT,
    { method: 'transfer' },
  ],
  ['a plain deposit', openPredictionDeposit, DEPOSIT, { destination: 'polymarket' }],
  [
    'Polymarket cash',
    () => openPredictionDeposit({ platform: 'polymarket', tokenAddress: '' }),
    DEPOSIT,
    { destination: 'polymarket' },
  ],
  [
    'Hyperliquid cash',
    () => openPredictionDeposit({ platform: 'hyperliquid' }),
    TRANSFER,
    { ...deposit, platform: 'hyperliquid' },
  ],
  ['a transfer', () => openPredictionDeposit({ entry: 'transfer' }), TRANSFER, deposit],
  [
    'a token, without its unknown platform',
    () => openPredictionDeposit({ platform: 'solana', tokenAddress: 'So1' }),
    TRANSFER,
    { ...deposit, tokenAddress: 'So1' },
  ],
  ['the chooser', openPredictFunding, TRANSFER, { flow: 'predict-funding' }],
  ['a cash-out', openCashOut, TRANSFER, { flow: 'cash-out' }],
  [
    'a withdrawal',
    () => openPredictionWithdraw({ destinationChainId: 0, sourceProxyAddress: '' }),
    TRANSFER,
    { flow: 'prediction-withdraw', destinationChainId: '0' },
  ],
])('%s has its address', (_, open, pathname, params) => {
  // Replaced so that nothing really navigates and the calls can be read.
  const push = jest.spyOn(router, 'push').mockReturnValue(undefined);
  open();
  // Comparing the whole list of calls also proves that there was exactly one push.
  expect(push.mock.calls).toEqual([[{ pathname, params }]]);
  push.mockRestore();
});

test.each<Exclude<FundingTransferRequest, { kind: 'unsupported' }>>([
  {
    kind: 'prediction-deposit',
    tokenAddress: '0xA',
    platform: 'hyperliquid',
    recipientOverride: ' 0xB ',
  },
  {
    kind: 'prediction-withdraw',
    destinationChainId: 0,
    platform: 'polymarket',
    mode: 'moveToDeposit',
    sourceProxyAddress: '0xA',
    targetProxyAddress: '0xB',
  },
])('a request of kind $kind comes back as it was sent', ({ kind, ...fields }) => {
  // `kind` travels as `flow`. The spaces around `0xB` must survive the trip, and chain id 0 must
  // come back as a number.
  const params = buildFundingTransferRouteParams({ flow: kind, ...fields });
  expect(resolveFundingTransferRequest(params)).toEqual({ kind, ...fields });
});

const withdraw = { flow: 'prediction-withdraw' };

// Flow, mode and platform are matched by exact case, and of a repeated parameter the first counts.
// A chain id may have spaces around it, but a blank one must be undefined, although `Number(' ')`
// is 0.
test.each<[Record<string, string | string[]>, object]>([
  [{}, { kind: 'unsupported' }],
  [{ flow: 'deposit' }, { kind: 'unsupported' }],
  [{ flow: 'CASH-OUT' }, { kind: 'unsupported' }],
  [{ flow: ['cash-out', 'predict-funding'] }, { kind: 'cash-out' }],
  [{ ...withdraw, mode: 'movetodeposit' }, { mode: 'withdraw' }],
  [{ ...withdraw, destinationChainId: ' 137 ' }, { destinationChainId: 137 }],
  [{ ...withdraw, destinationChainId: 'abc' }, { destinationChainId: undefined }],
  [{ ...withdraw, destinationChainId: ' ' }, { destinationChainId: undefined }],
  [{ ...withdraw, platform: 'Polymarket' }, { platform: undefined }],
])('the parameters %j mean %j', (params, request) => {
  // A partial match, so that each row names just the fields it is about.
  expect(resolveFundingTransferRequest(params)).toMatchObject(request);
});
