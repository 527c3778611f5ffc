/** The actions that only an account's owner may sign, as typed data and as the exchange wants them posted. */

import * as v from 'valibot';
import { HYPERLIQUID_SIGNATURE_CHAIN_ID, hyperliquidHost, isHLTestnet } from '../network';
import { nextNonce } from '../nonces';
import { sendJson } from '../secure/sendJson';

export const getHyperliquidSigningDomain = () => ({
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: Number(HYPERLIQUID_SIGNATURE_CHAIN_ID),
  verifyingContract: '0x0000000000000000000000000000000000000000' as const,
});

/** An action's own fields, in the order in which they are signed, between the network and the nonce. */
const fieldList = (own: Record<string, string>) =>
  Object.entries({ hyperliquidChain: 'string', ...own, nonce: 'uint64' }).map(([name, type]) => ({
    name,
    type,
  }));

export const ApproveAgentTypes = {
  'HyperliquidTransaction:ApproveAgent': fieldList({ agentAddress: 'address', agentName: 'string' }),
};
export const ApproveBuilderFeeTypes = {
  'HyperliquidTransaction:ApproveBuilderFee': fieldList({ maxFeeRate: 'string', builder: 'address' }),
};
export const UserDexAbstractionTypes = {
  'HyperliquidTransaction:UserDexAbstraction': fieldList({ user: 'address', enabled: 'bool' }),
};
export const UserSetAbstractionTypes = {
  'HyperliquidTransaction:UserSetAbstraction': fieldList({ user: 'address', abstraction: 'string' }),
};

export type ApproveAgent = { agentAddress: string; agentName: string };
export type ApproveBuilderFee = { builder: string; maxFeeRate: string };
export type UserDexAbstraction = { user: string; enabled: boolean };
export type UserSetAbstraction = { user: string; abstraction: string };

type Unsigned<Fields> = Fields & { nonce?: number };
export type Signed<Fields> = Fields & { nonce: number; signature: string };

const message = <Fields extends object>(fields: Fields, nonce = nextNonce()) => ({
  hyperliquidChain: isHLTestnet() ? 'Testnet' : 'Mainnet',
  ...fields,
  nonce,
});

export const buildApproveAgentMessage = ({ agentAddress, agentName, nonce }: Unsigned<ApproveAgent>) =>
  message({ agentAddress, agentName }, nonce);

export const buildApproveBuilderFeeMessage = ({ maxFeeRate, builder, nonce }: Unsigned<ApproveBuilderFee>) =>
  message({ maxFeeRate, builder }, nonce);

export const buildUserDexAbstractionMessage = ({ user, enabled, nonce }: Unsigned<UserDexAbstraction>) =>
  message({ user, enabled }, nonce);

export const buildUserSetAbstractionMessage = ({ user, abstraction, nonce }: Unsigned<UserSetAbstraction>) =>
  message({ user, abstraction }, nonce);

export const postApproveAgent = (signed: Signed<ApproveAgent>) =>
  postAction('approveAgent', buildApproveAgentMessage(signed), signed.signature);

export const postApproveBuilderFee = (signed: Signed<ApproveBuilderFee>) =>
  postAction('approveBuilderFee', buildApproveBuilderFeeMessage(signed), signed.signature);

export const postUserDexAbstraction = (signed: Signed<UserDexAbstraction>) =>
  postAction('userDexAbstraction', buildUserDexAbstractionMessage(signed), signed.signature);

export const postUserSetAbstraction = (signed: Signed<UserSetAbstraction>) =>
  postAction('userSetAbstraction', buildUserSetAbstractionMessage(signed), signed.signature);

async function postAction(type: string, fields: { nonce: number }, signature: string) {
  return postToHyperliquid({
    action: { type, signatureChainId: HYPERLIQUID_SIGNATURE_CHAIN_ID, ...fields },
    nonce: fields.nonce,
    signature: parseSignatureToRSV(signature),
  });
}

const ExchangeResponse = v.looseObject({
  status: v.optional(v.unknown()),
  response: v.optional(v.unknown()),
  error: v.optional(v.unknown()),
});

export type HyperliquidExchangeResponse = v.InferOutput<typeof ExchangeResponse>;

interface SignatureParts {
  r: string;
  s: string;
  v: number;
}

/** A refusal is an answer like any other here: only `status` "ok" is a success. */
export async function postToHyperliquid({
  action,
  nonce,
  signature,
}: {
  action: object;
  nonce: number;
  signature: SignatureParts;
}): Promise<HyperliquidExchangeResponse> {
  const { ok, status, text } = await sendJson(`${hyperliquidHost()}/exchange`, 'POST', {
    action,
    nonce,
    signature,
  });
  if (!ok) throw Object.assign(new Error(`Hyperliquid API error: ${status} ${text}`), { status });
  return v.parse(ExchangeResponse, JSON.parse(text));
}

export function parseSignatureToRSV(signature: string): SignatureParts {
  const [, r, s, last] = /^0x([\da-f]{64})([\da-f]{64})(00|01|1b|1c)$/i.exec(signature) ?? [];
  if (!last) throw new Error('Invalid signature: expected 65 bytes of hex');
  return { r: `0x${r}`, s: `0x${s}`, v: 27 + (Number.parseInt(last, 16) % 27) };
}
