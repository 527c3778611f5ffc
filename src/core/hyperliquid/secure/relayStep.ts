import * as v from 'valibot';
import type { NoteLeaving } from '@/core/chains/sendTrace';
import { isRecord, parseJson } from '@/core/records';
import { findRefused, provesNothingMoved } from '@/core/refusals';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import type { WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { type FailureRecord, notSent } from '@/core/wallet/secure/failureRecord';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { Review, type Reviewed } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { getHyperliquidSigningDomain, parseSignatureToRSV } from '../approvals/approvalActions';
import { RELAY_API_URL } from '../endpoints';
import { explainRefusal } from '../errors';
import { hyperliquidHost } from '../network';
import { nextNonce } from '../nonces';
import { findSentMoney } from './findSentMoney';
import { findRefusedNonce, forgetRefusedNonce, noteRefusedNonce } from './refusedNonces';
import { sendJson, type TextAnswer } from './sendJson';
import { sendUntilHeard } from './sendUntilHeard';
import { activeSignerAddress, guardSigner, noteSigner, type TypedData } from './signerGuard';
import { TOLD_WITHIN_MS, unknownOutcomeMessage } from './unknownOutcome';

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

export const readAuthorization = (data: unknown) => read(Authorization, data);
export const readAction = (data: unknown) => read(ActionStep, data);

function read<Schema extends v.GenericSchema>(
  schema: Schema,
  data: unknown,
): v.InferOutput<Schema> | undefined {
  const result = v.safeParse(schema, data);
  return result.success ? result.output : undefined;
}

/** The other kind of step is an action. */
export const isAuthorization = (data: unknown): boolean => isRecord(data) && Boolean(data.sign && data.post);

const INVALID_STEP = 'Invalid Hyperliquid step data: expected sign+post or action format';

/** Does a step that has been compared, with all others of its quote, with what the person pays. */
export function executeHyperliquidRelayStep(
  step: Reviewed<RelayStepItem>,
  noteLeaving?: NoteLeaving,
): Promise<HyperliquidStepResult> {
  const data = step.as((item) => item.data);
  return isAuthorization(data.request)
    ? executeRelaySignPostFlow(data)
    : executeHyperliquidAction(data, noteLeaving);
}

/** Signs what the bridge asks for and hands the signature to the bridge. */
export async function executeRelaySignPostFlow(data: Reviewed<unknown>): Promise<HyperliquidStepResult> {
  const step = readAuthorization(data.request);
  if (!step) return notSent(INVALID_STEP);
  const { domain, types, value, primaryType } = step.sign;
  const { endpoint, method, body } = step.post;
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
      const user = activeSignerAddress() ?? '';
      const refused = findRefusedNonce(user);
      if (refused !== undefined && Number(value.nonce) === refused && isRefusalStatus(status)) {
        // The bridge insists on the nonce that it has named, and gets it once the person has confirmed the transfer anew.
        forgetRefusedNonce(user, refused);
        return notSent(describeConfirmAgain());
      }
      const answer = parseJson(text);
      const broadcast = !provesNothingMoved({ status, data: answer ?? text });
      if (answer === undefined) {
        return failed(`Relay authorization failed (${status}): ${text.slice(0, 200)}`, broadcast);
      }
      const { requestId, id, message, error } = fieldsOf(answer);
      if (ok) return { success: true, txHash: asText(requestId || id || `relay-authorize-${Date.now()}`) };
      return failed(asText(message || error || answer), broadcast);
    },
  });
}

const describeConfirmAgain = () =>
  translate('hyperliquid.confirmAgain', 'The bridge needs you to confirm this transfer once more.');

/** Signs an action of the owner, a USD send unless the step says otherwise, and posts it to the exchange. */
export async function executeHyperliquidAction(
  data: Reviewed<unknown>,
  noteLeaving?: NoteLeaving,
): Promise<HyperliquidStepResult> {
  const step = readAction(data.request);
  if (!step) return notSent(INVALID_STEP);
  const { action, eip712Types: types, eip712PrimaryType: primaryType } = step;
  const domain = getHyperliquidSigningDomain();
  const chainId = step.signingChainId ?? domain.chainId;
  const user = activeSignerAddress() ?? '';
  const refused = findRefusedNonce(user);
  const nonce = step.nonce || refused || nextNonce();
  const nonceField =
    types[primaryType]?.find(({ name }) => name === 'nonce' || name === 'time')?.name ?? 'nonce';

  let post = (): Promise<TextAnswer> => Promise.reject(new Error('not signed'));
  return signAndSend({
    typedData: {
      domain: { ...domain, chainId },
      types,
      primaryType,
      message: { ...action.parameters, [nonceField]: nonce },
    },
    otherwise: 'Hyperliquid action failed',
    noteLeaving,
    send(signature) {
      const request = {
        action: {
          type: action.type,
          ...action.parameters,
          signatureChainId: `0x${chainId.toString(16)}`,
          [nonceField]: nonce,
        },
        nonce,
        signature: parseSignatureToRSV(signature),
      };
      if (nonce === refused) forgetRefusedNonce(user, nonce);
      post = () => sendJson(`${hyperliquidHost()}/exchange`, 'POST', request);
      return sendUntilHeard(post, ({ status }) => status);
    },
    async read({ status, text }) {
      const answer = parseJson(text);
      const fields = fieldsOf(answer);
      const done = { success: true, txHash: `hyperliquid-${action.type}-${nonce}` } as const;
      if (fields.status === 'ok') return done;
      // The exchange refuses in words, mostly with a status of success.
      const isRefused = fields.status === 'err' || isRefusalStatus(status);
      let broadcast = !provesNothingMoved({ status, data: answer ?? text }, isRefused);
      if (isRefused) {
        const { amount } = action.parameters;
        const trace = await findRefused(() => findSentMoney({ user, nonce, amount }), TOLD_WITHIN_MS);
        if (trace.kind === 'there') return done;
        broadcast ||= trace.kind === 'unknown';
      }
      if (!broadcast) {
        // The exchange itself refuses a nonce only once for its reason, and then as used. Others may have kept the transfer.
        const again = fields.status === 'err' ? await post().catch(() => undefined) : undefined;
        if (again && fieldsOf(parseJson(again.text)).status === 'ok') return done;
        if (!/nonce/i.test(again?.text ?? '')) broadcast = !noteRefusedNonce(user, nonce);
      }
      if (answer === undefined) {
        return failed(`Hyperliquid action failed (${status}): ${text.slice(0, 200)}`, broadcast);
      }
      return failed(explainRefusal(asText(fields.response || answer)), broadcast);
    },
  });
}

/** The signature travels in the address, so the address must stay below the bridge's own. */
function relayUrl(endpoint: string): URL | undefined {
  if (!/^\/(?![/\\])/.test(endpoint)) return undefined;
  const url = new URL(`${RELAY_API_URL}${endpoint}`);
  return url.href.startsWith(new URL(`${RELAY_API_URL}/`).href) ? url : undefined;
}

/** The typed data is made here, of a step that has been compared. */
const ALREADY_COMPARED = new Review<TypedDataToSign>('Relay step on Hyperliquid', () => []);

async function signAndSend({
  typedData,
  otherwise,
  noteLeaving,
  send,
  read,
}: {
  typedData: TypedData;
  /** The reason of a failure that gives none. */
  otherwise: string;
  noteLeaving?: NoteLeaving;
  send(signature: string): Promise<TextAnswer>;
  read(answer: TextAnswer): HyperliquidStepResult | Promise<HyperliquidStepResult>;
}): Promise<HyperliquidStepResult> {
  let sent: Promise<TextAnswer>;
  try {
    const work = noteSigner();
    const signature = await (await walletSigner(work)).signTypedData(typedData, ALREADY_COMPARED);
    work.assertCurrent();
    if (noteLeaving) await work.settle(noteLeaving());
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
