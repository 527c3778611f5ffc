/*
 * Answers contract calls about shares from the venue's own records instead of a separate token
 * ledger. Two contracts share one ABI and the same approval handling, which gets the first look at
 * each call. What is left is a balance query, which is routed by the kind of token, or a transfer,
 * which only the second contract accepts.
 */
import { decodeFunctionData, type Hex, numberToHex } from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { deploy, type Frame, Revert } from '../chains/evm/contracts.ts';
import { isOfLaterKind, isVersion2 } from '../markets/catalogue/worldModel.ts';
import { findToken } from '../markets/world.ts';
import { isOperator, setOperator } from './approvals.ts';
import { VENUE_CONTRACTS } from './contracts.ts';
import { balanceOfCombo, combosOf } from './heldCombos.ts';
import { CONDITIONAL_TOKENS, CONDITIONAL_TOKENS_ABI, safePositionsOf } from './oldSafes.ts';
import { holderAt, positionsOf, toCash } from './venueAccount.ts';

/**
 * On Polygon, a wallet holds the same shares as on the venue. Only an old Safe can send its shares on. Those of markets of
 * version 2 and of combos lie in another contract, and no old Safe has any.
 */
export function deployConditionalTokens(sandbox: Sandbox): void {
  // A token that no market knows counts as not new: the position manager then looks for it among
  // combos, the other contract among ordinary positions.
  const isNew = (tokenId: bigint) => {
    const place = findToken(sandbox, String(tokenId));
    return place !== undefined && isVersion2(place.market);
  };
  deploy(sandbox, 'polygon', VENUE_CONTRACTS.positionManager, (frame) => {
    const call = decodeFunctionData({ abi: CONDITIONAL_TOKENS_ABI, data: frame.data });
    const answer = answerApproval(frame, call);
    // The '0x' of a successful approval is a non-empty string and so ends the call here; only
    // undefined goes on.
    if (answer) return answer;
    if (call.functionName !== 'balanceOf') throw new Revert('NotTransferable');
    const [wallet, tokenId] = call.args;
    const units = isNew(tokenId)
      ? unitsAt(sandbox, wallet, String(tokenId))
      : comboUnitsAt(sandbox, wallet, String(tokenId));
    return numberToHex(units, { size: 32 });
  });
  deploy(sandbox, 'polygon', CONDITIONAL_TOKENS, (frame) => {
    const { data, from, spendGas } = frame;
    const call = decodeFunctionData({ abi: CONDITIONAL_TOKENS_ABI, data });
    const answer = answerApproval(frame, call);
    if (answer) return answer;
    if (call.functionName === 'balanceOf') {
      const [wallet, tokenId] = call.args;
      // The position manager reports these shares, so a balance here would count them twice.
      if (isNew(tokenId)) return numberToHex(0n, { size: 32 });
      return numberToHex(unitsAt(sandbox, wallet, String(tokenId)), { size: 32 });
    }
    if (call.functionName !== 'safeTransferFrom') throw new Revert('');
    const [owner, , tokenId, amount] = call.args;
    // Being an approved operator is not enough: the caller must be the owner.
    if (owner.toLowerCase() !== from.toLowerCase()) throw new Revert('ERC1155: caller is not the owner');
    // Searches the Safe's positions alone, so shares of a venue account end in the revert below.
    // Shares become millionths before they are compared with the amount.
    const position = safePositionsOf(sandbox, owner).find((one) => one.tokenId === String(tokenId));
    if (!position || position.isStuck || toCash(position.shares) < amount) {
      throw new Revert('ERC1155: insufficient balance for transfer');
    }
    spendGas(40_000n);
    return '0x';
  });
}

type Call = ReturnType<typeof decodeFunctionData<typeof CONDITIONAL_TOKENS_ABI>>;

/** Nothing for a call that has to do with something else. */
function answerApproval({ sandbox, from, to }: Frame, call: Call): Hex | undefined {
  // Approvals are kept per called contract, so one given at the first contract doesn't hold at the
  // second. The boolean becomes a 32-byte 1 or 0.
  if (call.functionName === 'isApprovedForAll') {
    return numberToHex(Number(isOperator(sandbox, to, ...call.args)), { size: 32 });
  }
  if (call.functionName !== 'setApprovalForAll') return undefined;
  const [operator, approved] = call.args;
  setOperator(sandbox, to, from, { operator, approved });
  return '0x';
}

function unitsAt(sandbox: Sandbox, wallet: string, tokenId: string): bigint {
  const place = findToken(sandbox, tokenId);
  // They lie in a contract that is yet to come.
  if (place && isOfLaterKind(place.market)) return 0n;
  const holder = holderAt(sandbox, wallet);
  // A wallet may be a venue account, an old Safe or neither. The first match counts, nothing is
  // summed, and no match gives 0.
  const held = [...(holder ? positionsOf(sandbox, holder) : []), ...safePositionsOf(sandbox, wallet)];
  return toCash(held.find((one) => one.tokenId === tokenId)?.shares ?? 0);
}

function comboUnitsAt(sandbox: Sandbox, wallet: string, tokenId: string): bigint {
  const holder = holderAt(sandbox, wallet);
  // Listing the combos first pays out those that are won and due, so their balance reads 0 from
  // then on. Combo shares are already in millionths and need no conversion.
  const combo = holder && combosOf(sandbox, holder).find(({ positionId }) => positionId === tokenId);
  return combo ? balanceOfCombo(combo).shares : 0n;
}
