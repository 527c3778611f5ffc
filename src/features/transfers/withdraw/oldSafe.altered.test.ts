import { oldSafePerson } from '@sandbox/testing/readyPerson.ts';
import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { CONDITIONAL_TOKENS, safePositionsOf } from '@sandbox/world/venue/oldSafes.ts';
import { hashOfSafe, type VenueCall } from '@sandbox/world/venue/safeTransactions.ts';
import { alterAnswers } from '@test/alterAnswers';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { encodeFunctionData, erc20Abi, erc1155Abi, type Hex, maxUint256 } from 'viem';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { useMoveToDeposit } from './useMoveToDeposit';

const EMAIL = 'ada@example.com';
const STRANGER: Hex = '0x3333333333333333333333333333333333333333';

interface Move {
  safe: Hex;
  venue: Hex;
  tokenId: bigint;
}

const callOf = (target: Hex, data: Hex): VenueCall => ({ target, value: '0', data });
const cash = (functionName: 'transfer' | 'approve', to: Hex, amount: bigint) =>
  callOf(POLYMARKET_CONTRACTS.PUSD, encodeFunctionData({ abi: erc20Abi, functionName, args: [to, amount] }));
const position = (safe: Hex, to: Hex, tokenId: bigint) =>
  callOf(
    CONDITIONAL_TOKENS,
    encodeFunctionData({
      abi: erc1155Abi,
      functionName: 'safeTransferFrom',
      args: [safe, to, tokenId, 10_000_000n, '0x'],
    }),
  );

const POSITIONS = /legacy-safe\/positions\/transfer\/typed-data$/;
const FUNDS = /proxy\/transactions\/prepare$/;

test.each<[string, RegExp, (move: Move) => VenueCall[]]>([
  ['a position, to a stranger', POSITIONS, ({ safe, tokenId }) => [position(safe, STRANGER, tokenId)]],
  ['another position', POSITIONS, ({ safe, venue }) => [position(safe, venue, 7n)]],
  ['cash in place of a position', POSITIONS, () => [cash('transfer', STRANGER, 40_000_000n)]],
  ['cash, to a stranger', FUNDS, () => [cash('transfer', STRANGER, 40_000_000n)]],
  [
    'cash, with an approval beside it',
    FUNDS,
    ({ venue }) => [cash('transfer', venue, 40_000_000n), cash('approve', STRANGER, maxUint256)],
  ],
])('an old Safe does not give away %s', async (_, path, change) => {
  startFastClock();
  const { sandbox, signIn } = await startTestApp({ user: 'signed-out', sockets: true });
  const safe = oldSafePerson(sandbox, EMAIL).safe as Hex;
  const person = await signIn(EMAIL);
  const sdkBefore = secureCoreService.getSDK();
  const venue = person.venue as Hex;
  const addresses = { sourceProxyAddress: safe, targetProxyAddress: venue };
  const { result } = await renderAppHook(() => useMoveToDeposit(addresses));
  await waitFor(() => expect(secureCoreService.getSDK() === sdkBefore).toBe(false));
  await waitFor(() => expect(result.current).toMatchObject({ isLoading: false, funds: 55 }), {
    timeout: 9000,
  });
  const tokenId = BigInt(safePositionsOf(sandbox, safe)[0]?.tokenId ?? 0);

  const isForFunds = path === FUNDS;
  let altered = 0;
  alterAnswers(path, (prepared) => {
    altered += 1;
    const { nonce } = prepared.safeTransaction;
    return { ...prepared, hashToSign: hashOfSafe(safe, change({ safe, venue, tokenId }), nonce) };
  });
  await act(() => result.current.confirm());
  expect(result.current.error).toBe('This request doesn’t match what you reviewed. Nothing was signed.');
  expect(altered).toBe(1);
  // The positions go first.
  expect(safePositionsOf(sandbox, safe)).toHaveLength(isForFunds ? 0 : 2);
  const pusd = tokenBySymbol('polygon', 'pUSD').asset;
  expect(balanceOf(sandbox, 'polygon', safe, pusd)).toBe(40_000_000n);
});
