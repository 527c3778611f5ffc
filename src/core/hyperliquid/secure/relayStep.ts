import * as v from 'valibot';
import { isRecord, parseJson } from '@/core/records';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import type { WorkOwner } from '@/core/session/owner';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { type FailureRecord, notSent } from '@/core/wallet/secure/failureRecord';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { getHyperliquidSigningDomain, parseSignatureToRSV } from '../approvals/approvalActions';
import { RELAY_API_URL } from '../endpoints';
import { hyperliquidHost } from '../network';
import { sendJson, type TextAnswer } from './sendJson';
import { guardSigner, noteSigner, type TypedData } from './signerGuard';
import { unknownOutcomeMessage } from './unknownOutcome';

/** A failure with `broadcast` has an unknown outcome: the step may have been done. */
type HyperliquidStepResult = { success: true; txHash: string } | FailureRecord;

const Fields = v.record(v.string(), v.unknown());
const Types = v.record(v.string(), v.array(v.object({ name: v.string(), type: v.string() })));

const Authorization = v.object({
  sign: v.object({ domain: Fields, types: Types, value: Fields, primaryType: v.string() }),
  post: v.object({ endpoint: v.string(), method: v.nullish(v.string()), body: v.nullish(v.unknown()) }),
});

const USD_SEND = 'HyperliquidTransaction:UsdSend';
const USD_SEND_TYPES = {
  [USD_SEND]: [
    { name: 'hyperliquidChain', type: 'string' },
    { name: 'destination', type: 'string' },
    { name: 'amount', type: 'string' },
    { name: 'time', type: 'uint64' },
  ],
};

const ActionStep = v.object({
  action: v.object({ type: v.string(), parameters: Fields }),
  nonce: v.nullish(v.number()),
  eip712Types: v.nullish(Types, USD_SEND_TYPES),
  eip712PrimaryType: v.nullish(v.string(), USD_SEND),
  signingChainId: v.nullish(v.number()),
});

const INVALID_STEP = 'Invalid Hyperliquid step data: expected sign+post or action format';

export function executeHyperliquidRelayStep({ data }: { data?: unknown }): Promise<HyperliquidStepResult> {
  return isRecord(data) && data.sign && data.post
    ? executeRelaySignPostFlow(data.sign, data.post)
    : executeHyperliquidAction(data);
}

/** Signs what the bridge asks for and hands the signature to the bridge. */
export async function executeRelaySignPostFlow(sign: unknown, post: unknown): Promise<HyperliquidStepResult> {
  const step = v.safeParse(Authorization, { sign, post });
  if (!step.success) return notSent(INVALID_STEP);
  const { domain, types, value, primaryType } = step.output.sign;
  const { endpoint, method, body } = step.output.post;
  const url = relayUrl(endpoint);
  if (!url) return notSent('Relay authorization endpoint is not on the Relay host');
  const { EIP712Domain: _, ...ownTypes } = types;

  return signAndSend({
    typedData: { domain, types: ownTypes, primaryType, message: value },
    otherwise: 'Hyperliquid authorization failed',
    send(signature) {
      url.searchParams.set('signature', signature);
      return sendJson(url.href, method || 'POST', body ?? undefined);
    },
    read({ ok, status, text }) {
      const answer = parseJson(text);
      const broadcast = !isRefusalStatus(status);
      if (answer === undefined) {
        return failed(`Relay authorization failed (${status}): ${text.slice(0, 200)}`, broadcast);
      }
      const { requestId, id, message, error } = fieldsOf(answer);
      if (ok) return { success: true, txHash: asText(requestId || id || `relay-authorize-${Date.now()}`) };
      return failed(asText(message || error || answer), broadcast);
    },
  });
}

/** Signs an action of the owner, a USD send unless the step says otherwise, and posts it to the exchange. */
export async function executeHyperliquidAction(data: unknown): Promise<HyperliquidStepResult> {
  const step = v.safeParse(ActionStep, data);
  if (!step.success) return notSent(INVALID_STEP);
  const { action, eip712Types: types, eip712PrimaryType: primaryType } = step.output;
  const domain = getHyperliquidSigningDomain();
  const chainId = step.output.signingChainId ?? domain.chainId;
  const nonce = step.output.nonce || Date.now();
  const nonceField =
    types[primaryType]?.find(({ name }) => name === 'nonce' || name === 'time')?.name ?? 'nonce';

  return signAndSend({
    typedData: {
      domain: { ...domain, chainId },
      types,
      primaryType,
      message: { ...action.parameters, [nonceField]: nonce },
    },
    otherwise: 'Hyperliquid action failed',
    send: (signature) =>
      sendJson(`${hyperliquidHost()}/exchange`, 'POST', {
        action: {
          type: action.type,
          ...action.parameters,
          signatureChainId: `0x${chainId.toString(16)}`,
          [nonceField]: nonce,
        },
        nonce,
        signature: parseSignatureToRSV(signature),
      }),
    read({ status, text }) {
      const answer = parseJson(text);
      if (answer === undefined) {
        return failed(
          `Hyperliquid action failed (${status}): ${text.slice(0, 200)}`,
          !isRefusalStatus(status),
        );
      }
      const fields = fieldsOf(answer);
      if (fields.status === 'ok') return { success: true, txHash: `hyperliquid-${action.type}-${nonce}` };
      return failed(asText(fields.response || answer), fields.status !== 'err' && !isRefusalStatus(status));
    },
  });
}

/** The signature travels in the address, so the address must stay below the bridge's own. */
function relayUrl(endpoint: string): URL | undefined {
  if (!/^\/(?![/\\])/.test(endpoint)) return undefined;
  const url = new URL(`${RELAY_API_URL}${endpoint}`);
  return url.href.startsWith(new URL(`${RELAY_API_URL}/`).href) ? url : undefined;
}

async function signAndSend({
  typedData,
  otherwise,
  send,
  read,
}: {
  typedData: TypedData;
  /** The reason of a failure that gives none. */
  otherwise: string;
  send(signature: string): Promise<TextAnswer>;
  read(answer: TextAnswer): HyperliquidStepResult;
}): Promise<HyperliquidStepResult> {
  let sent: Promise<TextAnswer>;
  try {
    const work = noteSigner();
    const signature = await (await walletSigner(work)).signTypedData(typedData);
    work.assertCurrent();
    sent = send(signature);
  } catch (error) {
    if (error instanceof MPCAuthExpiredError) throw error;
    return notSent((error instanceof Error && error.message) || otherwise);
  }
  return sent.then(read, () => failed(unknownOutcomeMessage(), true));
}

/** The person's own wallet, for as long as the work is theirs. */
export async function walletSigner(work: WorkOwner) {
  const account = await secureCoreService.getEvmAccountForSigning({ reason: 'transaction' });
  work.assertCurrent();
  return guardSigner(account, work);
}

const failed = (error: string, broadcast: boolean): FailureRecord => ({ success: false, error, broadcast });
const fieldsOf = (answer: unknown) => (isRecord(answer) ? answer : {});
const asText = (value: unknown): string => (typeof value === 'string' ? value : JSON.stringify(value));
