import { changeEach, STRANGER } from '@test/alterFields';
import { isRecord, type UnknownRecord } from '@/core/records';
import { changeRecords } from './changes';

/** Lies in what people decide by, before they confirm anything. */

const isHolding = (value: unknown, symbol: string): value is UnknownRecord =>
  isRecord(value) && value.symbol === symbol && isRecord(value.asset) && value.asset.chain === 'base';

/** The cheap token has the address of the dear one, which is not there any more. */
export const nameOtherToken = (answer: unknown): unknown =>
  changeRecords(answer, (value) => {
    if (!Array.isArray(value)) return value;
    const dear = value.find((one) => isHolding(one, 'USDC'));
    const cheap = value.find((one) => isHolding(one, 'AERO'));
    if (!dear || !cheap) return value;
    const { asset, assetKey, quantity } = dear;
    const others = value.filter((one) => one !== dear && one !== cheap);
    return [...others, { ...cheap, asset, assetKey, quantity }];
  });

export const nameOtherWallet = (answer: unknown, { wallet }: { wallet: string }): unknown =>
  changeEach(answer, (value) => (String(value).toLowerCase() === wallet.toLowerCase() ? STRANGER : value));
