/*
 * Pins down which calls a redemption review accepts as collecting a position, and which calls it
 * lists as known beforehand. The helpers encode contract calls as the wallet would send them, and
 * each case hands `redemptionOf` a position and the wallet. Its `known` holds groups of calls,
 * while `compare` takes the calls actually proposed and resolves to a list in which every truthy
 * entry is a difference. An accepted set of calls therefore leaves nothing after
 * `filter(Boolean)`.
 */
import { encodeFunctionData, erc20Abi, erc1155Abi, type Hex, parseAbi, zeroHash } from 'viem';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { redemptionOf } from './redemptionReview';

const { PUSD, CONDITIONAL_TOKENS } = POLYMARKET_CONTRACTS;
const WALLET: Hex = `0x${'a'.repeat(40)}`;
const COLLECTOR: Hex = `0x${'b'.repeat(40)}`;
const conditionId: Hex = `0x${'c'.repeat(64)}`;

const callTo = (to: Hex, data: Hex) => ({ to, value: '0', data });
/**
 * The index sets 1 and 2 are bit masks for the first and the second outcome, so one call redeems
 * both sides.
 */
const redeem = callTo(
  CONDITIONAL_TOKENS,
  encodeFunctionData({
    abi: parseAbi(['function redeemPositions(address, bytes32, bytes32, uint256[])']),
    args: [PUSD, zeroHash, conditionId, [1n, 2n]],
  }),
);
/**
 * Units have six decimals: 2_000_000n is 2 dollars here, and 2 shares in `inShares`.
 */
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

/** The current contracts for the older shares. */
const ADAPTERS = ['0xAdA100Db00Ca00073811820692005400218FcE1f', '0xadA2005600Dec949baf300f4C6120000bDB6eAab'];

test.each(ADAPTERS)('a Safe’s owner knows the redemption at %s by its hash', (adapter) => {
  const params = { conditionId, tokenId: '1', shareBalance: 200 };
  const known = redemptionOf(params, WALLET).known?.flat() ?? [];
  // Only the target differs from `redeem`; the call data must be identical. The pattern ignores
  // case because an address may be spelled with or without checksum capitals.
  expect(known).toContainEqual({ ...redeem, to: expect.stringMatching(new RegExp(adapter, 'i')) });
});

describe('shares of version 2', () => {
  const { ROUTER, POSITION_MANAGER } = POLYMARKET_CONTRACTS;
  // 62 hex digits fill the 31 bytes that `redeem` takes. The position's own id is 32 bytes, hence
  // the `00` appended to it below.
  const condition: Hex = `0x${'c'.repeat(62)}`;
  const tokenId = String(1n << 248n);
  const handIn = (outcome: bigint, amount: bigint, market = condition) =>
    callTo(
      ROUTER,
      encodeFunctionData({
        abi: parseAbi(['function redeem(bytes31 condition, uint256 outcome, uint256 amount)']),
        args: [market, outcome, amount],
      }),
    );
  const keep = (units: bigint, holder: Hex = POSITION_MANAGER) => ({
    to: holder,
    value: '0',
    data: encodeFunctionData({
      abi: erc1155Abi,
      functionName: 'safeTransferFrom',
      args: [WALLET, COLLECTOR, BigInt(tokenId), units, '0x'],
    }),
  });

  test.each([
    ['all of them', [handIn(1n, 200_000_000n)], true],
    ['one in a hundred kept as the fee', [keep(2_000_000n), handIn(1n, 198_000_000n)], true],
    ['the other outcome beside them', [handIn(0n, 5_000_000n), handIn(1n, 200_000_000n)], true],
    [
      'one in a hundred kept in the contract of the older shares',
      [keep(2_000_000n, CONDITIONAL_TOKENS)],
      false,
    ],
    ['a part of them', [handIn(1n, 100_000_000n)], false],
    ['only the other outcome', [handIn(0n, 200_000_000n)], false],
    ['another market', [handIn(1n, 200_000_000n, `0x${'d'.repeat(62)}`)], false],
  ])('are collected: %s', async (_, calls, isSigned) => {
    const amounts: [string, string] = ['0', '200000000'];
    const params = { conditionId: `${condition}00`, tokenId, shareBalance: 200, amount: 200, amounts };
    const reviewed = redemptionOf(params, WALLET, 2);
    expect((await reviewed.compare(calls)).filter(Boolean).length === 0).toBe(isSigned);
    // Holds in the refused cases too: `known` follows from the position, here all 200 shares of
    // the second outcome, and not from the calls compared.
    expect(reviewed.known).toContainEqual([handIn(1n, 200_000_000n)]);
  });
});

// The amount is what all 200 shares pay. At 100 dollars each share pays 50¢, so 1 % is either 2
// shares or 1 dollar in cash, and 2 dollars is refused. With no amount, 2 dollars passes, as it
// does at a full dollar a share.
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
  // Exactly one difference means that the fee alone is objected to, while the redemption beside it
  // still matches.
  expect(differences.filter(Boolean)).toHaveLength(isSigned ? 0 : 1);
});
