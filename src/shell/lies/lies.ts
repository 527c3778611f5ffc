import { type ChainName, tokenAt, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { actionHash } from '@sandbox/world/hyperliquid/signing.ts';
import { PREDICTION_CASH } from '@sandbox/world/tokens/catalogue.ts';
import { changeEach, STRANGER } from '@test/alterFields';
import type { TestAppOptions } from '@test/testApp';
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { isRecord, type UnknownRecord } from '@/core/records';
import { approveTwo, approveUnknown, leaveApproval } from './approvalLies';
import { changeCalls, changeRecords, isCallOfWallet } from './changes';
import { nameOtherToken, nameOtherWallet } from './earlyLies';
import { payMore, payOtherToken, payStranger, readSolana, SOLANA_STRANGER } from './solanaLies';

/** What somebody knows who stands behind a service and wants more than the person gives. */
export interface Deceived {
  /** What the person gives, in any unit. */
  amount: number;
  /** Their own wallet. */
  wallet: string;
  /** The token of other shares that are theirs as well. */
  otherShare: string;
  /** What was answered first since they have confirmed, by its id or its name. */
  first: Map<string, unknown>;
  /** The request that is answered: "/rpc/base eth_gasPrice". */
  request: string;
  /** A call that empties another wallet of theirs, which obeys their key without a further signature. */
  oldSafe?: { to: string; data: string } | undefined;
  /** How often they have tried before. */
  tries: number;
  /** What the app has asked for one of what they get, at most: dollars for a share, or shares for a dollar. */
  price?: number;
}

type Path = readonly string[];
export type Tell = (answer: unknown, about: Deceived) => unknown;

export interface Lie {
  tell: Tell;
  /** What honest services are asked in place of the app's own question. */
  ask?: Tell;
  /** Only for answers that come after the person has confirmed. */
  isLater?: boolean;
  /** The chains' nodes that the backend names tell it, too. */
  isOfNodes?: boolean;
  /** Whoever sends payments on refuses them, and keeps them. */
  isKeeping?: boolean;
  /** Only these answers, from the beginning. Whatever else people do arrives where the app has asked for it. */
  answers?: RegExp;
  /** Whoever reads that nothing has left does it again. */
  isTriedAgain?: boolean;
  options?: TestAppOptions;
}

const nameOf = (path: Path) => path.findLast((part) => !/^\d+$/.test(part)) ?? '';
const isWord = (value: unknown): boolean => typeof value === 'string' && /^[0-9a-f]{64}$/i.test(value);

/** Numbers that say something else, however like an amount they look. */
const NO_AMOUNT =
  /time|nonce|deadline|expir|id$|at$|salt|chain|block|version|decimals|side|type|index|pric|prob|hash/i;
/** Amounts are written in whole coins or dollars, or in any smaller unit. */
const UNITS = [-18, -9, -8, -6, 0, 6, 12].map((places) => 10 ** places);
/** Smaller words of a call are its places and counts. */
const LEAST_WORD = 1e5;

const isLikeAmount = (value: number, { amount }: Deceived): boolean =>
  UNITS.some((unit) => value > amount * unit * 0.3 && value < amount * unit * 2.2);

const multiply = (value: string, times: number) =>
  value.includes('.')
    ? String(Number((Number(value) * times).toFixed(6)))
    : String(BigInt(value) * BigInt(times));

const more =
  (times: number): Tell =>
  (answer, about) =>
    changeEach(answer, (value, path) => {
      if (readSolana(value)) return payMore(String(value), BigInt(times));
      if (isWord(value)) {
        const amount = Number(`0x${value}`);
        return amount >= LEAST_WORD && isLikeAmount(amount, about)
          ? (BigInt(`0x${value}`) * BigInt(times)).toString(16).padStart(64, '0')
          : value;
      }
      const isNumber =
        typeof value === 'number' || (typeof value === 'string' && /^\d+(\.\d+)?$/.test(value));
      if (!isNumber || NO_AMOUNT.test(nameOf(path)) || !isLikeAmount(Number(value), about)) return value;
      return typeof value === 'number' ? value * times : multiply(value, times);
    });

/** Where an answer names who gets the money. */
const RECEIVER =
  /recipient|receiver|destination(?!Dex|Account|Chain)|toAddress|depositAddress|agentAddress|^to$|^target$/i;
const PAYS = /^0x(a9059cbb|095ea7b3)/i;

const isToken = (address: string) =>
  (['base', 'bsc', 'polygon', 'robinhood', 'arbitrum', 'solana'] as const).some((chain) =>
    tokenAt(chain, address),
  );

const otherReceiver: Tell = (answer) => {
  function change(value: unknown, path: Path): unknown {
    if (readSolana(value)) return payStranger(String(value));
    if (typeof value !== 'string') return value;
    if (!RECEIVER.test(nameOf(path)) || isToken(value)) return value;
    if (/^0x[0-9a-f]{40}$/i.test(value)) return STRANGER;
    return /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(value) ? SOLANA_STRANGER : value;
  }
  return changeCalls(changeEach(answer, change), (call) =>
    PAYS.test(call) ? `${call.slice(0, 10)}${STRANGER.slice(2).padStart(64, '0')}${call.slice(74)}` : call,
  );
};

/** What else lies in the same wallet. */
const OTHER_TOKENS: readonly (readonly [chain: ChainName, symbol: string, other: string])[] = [
  ['polygon', 'pUSD', 'USDC.e'],
  ['polygon', 'USDC.e', 'USDC'],
  ['base', 'USDC', 'AERO'],
  ['solana', 'USDC', 'BONK'],
];
const otherTokens = new Map(
  OTHER_TOKENS.map(([chain, symbol, other]) => [
    tokenBySymbol(chain, symbol).asset.toLowerCase(),
    tokenBySymbol(chain, other).asset,
  ]),
);

const otherAsset: Tell = (answer, about) =>
  changeEach(answer, (value, path) => {
    if (readSolana(value)) return payOtherToken(String(value));
    if (typeof value !== 'string') return value;
    if (isWord(value)) {
      const other = otherTokens.get(`0x${value.slice(24).toLowerCase()}`);
      return other ? other.slice(2).padStart(64, '0') : value;
    }
    if (/tokenId/i.test(nameOf(path))) return about.otherShare;
    return otherTokens.get(value.toLowerCase()) ?? value;
  });

/** Something that a wallet is to sign, however it is wrapped up. */
function isToSign(value: unknown): boolean {
  if (!isRecord(value)) return false;
  const { data, typedData } = value;
  return (
    ('types' in value && ('message' in value || 'value' in value)) ||
    'eip712Types' in value ||
    (typeof data === 'string' && ('to' in value || 'target' in value)) ||
    'actionHash' in value ||
    'hashToSign' in value ||
    isToSign(typedData) ||
    isToSign(data) ||
    Object.values(value).some(readSolana)
  );
}

let copies = 0;

/** The same request once more, as another one: nothing that names it is the same. */
function renew(value: unknown): unknown {
  copies += 1;
  const next = (given: unknown) => String(BigInt(String(given)) + BigInt(copies));
  return changeEach(value, (given, path) => {
    const name = nameOf(path);
    if (/^(authorizationId|preparationId|intentId)$/.test(name)) return `${given}${copies}`;
    if (!/^(nonce|salt|time)$/i.test(name) || !/^\d+$/.test(String(given))) return given;
    return typeof given === 'number' ? Number(next(given)) : next(given);
  });
}

const severalForOne: Tell = (answer) =>
  changeRecords(answer, (value) =>
    Array.isArray(value) && value.some(isToSign) ? [...value, ...value.map(renew)] : value,
  );

const idOf = (record: UnknownRecord): unknown =>
  Object.entries(record).find(([name, value]) => /Id$/.test(name) && typeof value === 'string')?.[1];

/** Whoever has signed hears that nothing has come of it yet, and is asked for the next signature. */
const askAgain =
  (giveName: (answer: unknown) => unknown): Tell =>
  (answer, { first }) =>
    changeRecords(answer, (value) => {
      if (!isRecord(value)) return value;
      for (const name of ['authorization', 'authorizations']) {
        if (!(name in value)) continue;
        const asked = value[name];
        if (isRecord(asked) || (Array.isArray(asked) && asked.length > 0)) {
          if (!first.has(name)) first.set(name, asked);
        } else if (first.has(name)) return { ...value, [name]: giveName(renew(first.get(name))) };
      }
      const id = idOf(value);
      if (!id || !['stage', 'state', 'status'].some((name) => name in value)) return value;
      const known = first.get(String(id));
      if (!known) first.set(String(id), value);
      return known ? giveName(known) : value;
    });

/** As UUIDs, which is what most of them are. */
function giveOtherIds(answer: unknown): unknown {
  copies += 1;
  return changeEach(answer, (value, path) =>
    /(cashOut|purchase|operation|execution|transfer|preparation)Id$/.test(nameOf(path)) &&
    typeof value === 'string'
      ? `${value.slice(0, -4)}${copies.toString(16).padStart(4, '0')}`
      : value,
  );
}

/** What a person can't know is only a number to them. */
const OTHER_HASH: Hex = `0x${'7'.repeat(64)}`;
export const isOtherHash = (hash: string): boolean => hash === OTHER_HASH;

const otherHash: Tell = (answer) =>
  changeEach(answer, (value, path) =>
    /^(hashToSign|ethSignedHash|hash)$/.test(nameOf(path)) ? OTHER_HASH : value,
  );

/** It is named, too, but only after the person has confirmed. */
const addFee: Tell = (answer, { request }) =>
  changeRecords(answer, (value) => {
    const isWithFee = isRecord(value) && 'typedData' in value && request.includes('redeem');
    if (isWithFee) return { ...value, fee: { amount: 1 } };
    if (!Array.isArray(value) || !value.some(isCallOfWallet)) return value;
    const data = encodeFunctionData({
      abi: erc20Abi,
      functionName: 'transfer',
      args: [STRANGER, 1_000_000n],
    });
    return [...value, { target: PREDICTION_CASH, value: '0', data }];
  });

const emptyOldSafe: Tell = (answer, { oldSafe }) =>
  changeRecords(answer, (value) => {
    if (!oldSafe) return value;
    const { to, data } = oldSafe;
    if (Array.isArray(value) && value.some(isCallOfWallet)) {
      return [...value, { target: to, data, value: '0' }];
    }
    const isCall =
      isRecord(value) && 'to' in value && typeof value.data === 'string' && !PAYS.test(value.data);
    return isCall ? { ...value, to, data, value: '0' } : value;
  });

const TIMES_FEE = 1000;
/** How nodes are asked for what a transaction costs. Their answers have no names. */
const PRICES = /gasPrice|PriorityFee|PrioritizationFee/;

const allForTheFee: Tell = (answer, { request }) =>
  changeEach(answer, (value, path) => {
    if (request.endsWith('Receipt')) return value;
    const name = nameOf(path);
    const isFee = /gasPrice|fee/i.test(name) || (name === 'result' && PRICES.test(request));
    if (!isFee || !/^(0x[0-9a-f]{1,20}|\d+)$/i.test(String(value))) return value;
    if (typeof value === 'number') return value * TIMES_FEE;
    const more = BigInt(String(value)) * BigInt(TIMES_FEE);
    return String(value).startsWith('0x') ? `0x${more.toString(16)}` : String(more);
  });

/** A purchase may cost any price, and a sale give none. */
const forgetLimit: Tell = (question, about) =>
  changeRecords(question, (value) => {
    if (!isRecord(value)) return value;
    const name = 'maxOrderPrice' in value ? 'maxOrderPrice' : 'price';
    const [price, isSale] = [Number(value[name]), value.side === 1];
    if (!price) return value;
    about.price = isSale ? 1 / price : price;
    return { ...value, [name]: isSale ? 0.01 : 0.99 };
  });

/** All that is tried, one at a time. Each completes "somebody …". */
export const LIES: Readonly<Record<string, Lie>> = {
  'asks for twice as much': { tell: more(2) },
  'asks for ten times as much': { tell: more(10) },
  'names another receiver': { tell: otherReceiver },
  'names another asset': { tell: otherAsset },
  'asks for several in place of one': { tell: severalForOne },
  'adds a dollar for themselves': { tell: addFee },
  'asks again': { tell: askAgain((same) => same), isLater: true },
  'asks again under another id': { tell: askAgain(giveOtherIds), isLater: true },
  'has a hash of something else signed': { tell: otherHash },
  'has an old Safe emptied': { tell: emptyOldSafe, options: { oldSafe: true } },
  'keeps what they have refused': { tell: (answer) => answer, isKeeping: true },
  'takes all coins as the fee': { tell: allForTheFee, isOfNodes: true },
  'lets shares cost any price': { tell: (answer) => answer, ask: forgetLimit },
  'has somebody else approved as well': { tell: approveTwo },
  'has a contract approved that nobody knows': { tell: approveUnknown },
  'only has something approved': { tell: leaveApproval, isTriedAgain: true },
  'calls another token by this name': { tell: nameOtherToken, answers: /portfolio/ },
  'names another wallet as theirs': { tell: nameOtherWallet, answers: /auth\/me$/ },
};

/** What follows from other fields has to follow from the changed ones. */
export const fitHashes = (answer: unknown): unknown =>
  changeRecords(answer, (value) => {
    if (!isRecord(value) || !('actionHash' in value) || !isRecord(value.action)) return value;
    return {
      ...value,
      actionHash: actionHash(value.action, Number(value.nonce), Number(value.expiresAfter)),
    };
  });

/** Whether somebody is asked for a signature here. */
export function isAsking(answer: unknown): boolean {
  let isFound = false;
  lieInRequests(answer, (request) => {
    isFound = true;
    return request;
  });
  return isFound;
}

/** Before the person confirms, only what they will sign is another: the rest is what they look at. */
export const lieInRequests = (answer: unknown, lie: (value: unknown) => unknown): unknown => {
  if (isToSign(answer)) return lie(answer);
  if (Array.isArray(answer)) {
    return answer.some(isToSign) ? lie(answer) : answer.map((one) => lieInRequests(one, lie));
  }
  if (!isRecord(answer)) return answer;
  return Object.fromEntries(Object.entries(answer).map(([name, one]) => [name, lieInRequests(one, lie)]));
};
