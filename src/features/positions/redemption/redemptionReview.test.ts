import { encodeFunctionData, erc20Abi, erc1155Abi, type Hex, parseAbi, zeroHash } from 'viem';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { redemptionOf } from './redemptionReview';

const { PUSD, CONDITIONAL_TOKENS } = POLYMARKET_CONTRACTS;
const WALLET: Hex = `0x${'a'.repeat(40)}`;
const COLLECTOR: Hex = `0x${'b'.repeat(40)}`;
const conditionId: Hex = `0x${'c'.repeat(64)}`;

const callTo = (to: Hex, data: Hex) => ({ to, value: '0', data });
const redeem = callTo(
  CONDITIONAL_TOKENS,
  encodeFunctionData({
    abi: parseAbi(['function redeemPositions(address, bytes32, bytes32, uint256[])']),
    args: [PUSD, zeroHash, conditionId, [1n, 2n]],
  }),
);
const inCash = (units: bigint) =>
  callTo(PUSD, encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [COLLECTOR, units] }));
const inShares = (units: bigint) =>
  callTo(
    CONDITIONAL_TOKENS,
    encodeFunctionData({
      abi: erc1155Abi,
      functionName: 'safeTransferFrom',
      args: [WALLET, COLLECTOR, 1n, units, '0x'],
    }),
  );

test.each([
  ['1 % in cash', 200, inCash(2_000_000n), true],
  ['1 % while the list still has the last price', 199.9, inCash(2_000_000n), true],
  ['1 % rounded up to a cent', 200, inCash(2_009_000n), true],
  ['2 %', 200, inCash(4_000_000n), false],
  ['1 % of the shares, each of which pays 50¢', 100, inShares(2_000_000n), true],
  ['1 % of what they pay', 100, inCash(1_000_000n), true],
  ['2 % of what they pay', 100, inCash(2_000_000n), false],
  ['1 % where nobody knows yet what they pay', undefined, inCash(2_000_000n), true],
  ['anything for what has lost', 0.1, inCash(20_000n), false],
])('a fee of %s for collecting 200 shares', async (_, amount, fee, isSigned) => {
  const params = { conditionId, tokenId: '1', shareBalance: 200, amount };
  const differences = await redemptionOf(params, WALLET, 4).compare([redeem, fee]);
  expect(differences.filter(Boolean)).toHaveLength(isSigned ? 0 : 1);
});
