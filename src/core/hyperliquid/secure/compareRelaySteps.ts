import { isRecord } from '@/core/records';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { usdcUnits } from '../cash/usdc';
import { compareNonce } from '../nonces';
import { isAuthorization, readAction, readAuthorization } from './relayStep';

/** The actions that send dollars, and the name under which each is signed. */
const SENDS: Readonly<Record<string, string | undefined>> = {
  usdSend: 'HyperliquidTransaction:UsdSend',
  spotSend: 'HyperliquidTransaction:SpotSend',
  sendAsset: 'HyperliquidTransaction:SendAsset',
};

/** In what the steps of a quote take more than so much out of the person's account, in units of 0.00000001 USDC. */
export function* compareHyperliquidSteps(
  items: readonly RelayStepItem[],
  amount: bigint,
): Generator<string | false> {
  let sent = 0n;
  for (const { data } of items) {
    if (isAuthorization(data)) {
      yield* compareAuthorization(data);
      continue;
    }
    const { action, eip712PrimaryType, nonce } = needStep(readAction(data));
    const { token, amount: dollars } = action.parameters;
    const isDollars = token === undefined || /^USDC(:|$)/.test(String(token));
    yield SENDS[action.type] !== eip712PrimaryType && `${action.type} signed as ${eip712PrimaryType}`;
    yield !isDollars && `token ${token}`;
    yield compareNonce(nonce || 0);
    yield !/^\d+(\.\d+)?$/.test(String(dollars)) && `amount ${dollars}`;
    sent += usdcUnits(String(dollars));
  }
  yield sent > amount && `${sent} instead of ${amount}`;
}

/**
 * What is signed for Relay alone tells it which transfer belongs to which request. Nobody else may be able to use it:
 * approvals of tokens name the token's contract, and logins and actions elsewhere have domains of their own.
 */
function* compareAuthorization(data: unknown): Generator<string | false> {
  const { domain } = needStep(readAuthorization(data)).sign;
  const { name, verifyingContract } = isRecord(domain) ? domain : {};
  yield !/relay/i.test(String(name)) && `a signature for ${name}`;
  yield Boolean(verifyingContract) &&
    !/^0x0+$/.test(String(verifyingContract)) &&
    `a signature for ${verifyingContract}`;
}

function needStep<Step>(step: Step | undefined): Step {
  if (!step) throw new Error('a step that is none');
  return step;
}
