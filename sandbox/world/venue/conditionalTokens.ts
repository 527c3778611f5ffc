import { decodeFunctionData, numberToHex } from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { deploy, Revert } from '../chains/evm/contracts.ts';
import { isVersion2 } from '../markets/catalogue/worldModel.ts';
import { findToken } from '../markets/world.ts';
import { VENUE_CONTRACTS } from './contracts.ts';
import { CONDITIONAL_TOKENS, CONDITIONAL_TOKENS_ABI, safePositionsOf } from './oldSafes.ts';
import { holderAt, positionsOf, toCash } from './venueAccount.ts';

/**
 * On Polygon, a wallet holds the same shares as on the venue. Only an old Safe can send its shares on. Those of markets of
 * version 2 lie in another contract, and no old Safe has any.
 */
export function deployConditionalTokens(sandbox: Sandbox): void {
  const isNew = (tokenId: bigint) => {
    const place = findToken(sandbox, String(tokenId));
    return place !== undefined && isVersion2(place.market);
  };
  deploy(sandbox, 'polygon', VENUE_CONTRACTS.positionManager, ({ data }) => {
    const call = decodeFunctionData({ abi: CONDITIONAL_TOKENS_ABI, data });
    if (call.functionName === 'setApprovalForAll') return '0x';
    if (call.functionName !== 'balanceOf') throw new Revert('NotTransferable');
    const [wallet, tokenId] = call.args;
    return numberToHex(isNew(tokenId) ? unitsAt(sandbox, wallet, String(tokenId)) : 0n, { size: 32 });
  });
  deploy(sandbox, 'polygon', CONDITIONAL_TOKENS, ({ data, from, spendGas }) => {
    const call = decodeFunctionData({ abi: CONDITIONAL_TOKENS_ABI, data });
    if (call.functionName === 'balanceOf') {
      const [wallet, tokenId] = call.args;
      if (isNew(tokenId)) return numberToHex(0n, { size: 32 });
      return numberToHex(unitsAt(sandbox, wallet, String(tokenId)), { size: 32 });
    }
    // Whoever trades here needs no approval.
    if (call.functionName === 'setApprovalForAll') return '0x';
    const [owner, , tokenId, amount] = call.args;
    if (owner.toLowerCase() !== from.toLowerCase()) throw new Revert('ERC1155: caller is not the owner');
    const position = safePositionsOf(sandbox, owner).find((one) => one.tokenId === String(tokenId));
    if (!position || position.isStuck || toCash(position.shares) < amount) {
      throw new Revert('ERC1155: insufficient balance for transfer');
    }
    spendGas(40_000n);
    return '0x';
  });
}

function unitsAt(sandbox: Sandbox, wallet: string, tokenId: string): bigint {
  const holder = holderAt(sandbox, wallet);
  const held = [...(holder ? positionsOf(sandbox, holder) : []), ...safePositionsOf(sandbox, wallet)];
  return toCash(held.find((one) => one.tokenId === tokenId)?.shares ?? 0);
}
