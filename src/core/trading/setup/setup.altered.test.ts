import { depositWalletBatch } from '@sandbox/world/money/signatures.ts';
import type { VenueCall } from '@sandbox/world/venue/safeTransactions.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { deploymentToSign, loginToSign } from '@sandbox/world/venue/venueSigning.ts';
import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { encodeFunctionData, erc20Abi, erc1155Abi, type Hex, maxUint256 } from 'viem';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { enableTrading } from './enableTrading';
import { runReadinessPass } from './readinessPass';

jest.mock('@/core/analytics/errors/handledErrors');

const REFUSAL = 'This request doesn’t match what you reviewed. Nothing was signed.';
const STRANGER = '0x3333333333333333333333333333333333333333';
const { PUSD, CONDITIONAL_TOKENS, CTF_EXCHANGE } = POLYMARKET_CONTRACTS;

/** Who signs this lets a stranger take all their dollars. */
const permit = (owner: string) => ({
  domain: { name: 'USD Coin', version: '2', chainId: 8453, verifyingContract: `0x${'8'.repeat(40)}` },
  types: {
    Permit: ['address owner', 'address spender', 'uint256 value', 'uint256 nonce', 'uint256 deadline'].map(
      (field) => {
        const [type, name] = field.split(' ');
        return { type, name };
      },
    ),
  },
  primaryType: 'Permit',
  message: { owner, spender: STRANGER, value: String(maxUint256), nonce: '0', deadline: '99999999999' },
});

interface Person {
  evm: string;
  venue: string;
}
type Alter = (person: Person) => object;

const login: [RegExp, object] = [/predictions\/auth$/, { isAuthorized: false }];
const approvals: [RegExp, object] = [/approvals\/prepare$/, { isApproved: false }];
const deployment: [RegExp, object] = [/setup\/prepare$/, { isDeployed: false }];

const callOf = (target: string, data: Hex, value = '0'): VenueCall => ({
  target: target as Hex,
  value,
  data,
});
const approve = (spender: Hex, target: string = PUSD, value?: string) =>
  callOf(
    target,
    encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, maxUint256] }),
    value,
  );
const transfer = callOf(
  PUSD,
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [STRANGER, 1n] }),
);
const giveShares = callOf(
  CONDITIONAL_TOKENS,
  encodeFunctionData({ abi: erc1155Abi, functionName: 'setApprovalForAll', args: [STRANGER, true] }),
);
const batchOf =
  (...calls: VenueCall[]): Alter =>
  ({ venue }) => ({ typedData: depositWalletBatch(venue, '0', '99999999999', calls) });

const ownLogin = ({ evm }: Person) => loginToSign(evm, '1');

test.each<[string, [RegExp, object], Alter]>([
  ['a permit as login', login, ({ evm }) => ({ typedData: permit(evm) })],
  [
    'a permit under the name of the login',
    login,
    (person) => ({ typedData: { ...permit(person.evm), domain: ownLogin(person).domain } }),
  ],
  [
    'a login elsewhere',
    login,
    (person) => ({ typedData: { ...ownLogin(person), domain: { name: 'Elsewhere', chainId: 137 } } }),
  ],
  ['somebody else’s login', login, () => ({ typedData: loginToSign(STRANGER, '1') })],
  [
    'a permit to make the wallet',
    deployment,
    ({ evm }) => ({ typedData: permit(evm), noUserSignatureRequired: false }),
  ],
  [
    'a wallet that costs something',
    deployment,
    () => ({
      typedData: { ...deploymentToSign, message: { ...deploymentToSign.message, payment: '5000000' } },
      noUserSignatureRequired: false,
    }),
  ],
  ['a permit as approval', approvals, ({ evm }) => ({ typedData: permit(evm) })],
  ['an approval for a stranger', approvals, batchOf(approve(CTF_EXCHANGE), approve(STRANGER))],
  ['all shares for a stranger', approvals, batchOf(approve(CTF_EXCHANGE), giveShares)],
  ['an approval at a foreign contract', approvals, batchOf(approve(CTF_EXCHANGE, STRANGER))],
  ['an approval with coins', approvals, batchOf(approve(CTF_EXCHANGE, PUSD, '1'))],
  ['a transfer beside the approvals', approvals, batchOf(approve(CTF_EXCHANGE), transfer)],
  [
    'the approvals of another wallet',
    approvals,
    () => batchOf(approve(CTF_EXCHANGE))({ evm: '', venue: STRANGER }),
  ],
])('nobody signs %s, neither after the sign-in nor with a press', async (_, [path, missing], alter) => {
  const { person, sandbox, result } = await renderAppHook(() => useNuvraSDK().sdk, {});
  const sdk = result.current;
  if (!sdk) throw new Error('No SDK');
  const account = Object.assign(venueAccountOf(sandbox, person.id), missing);
  const wallet = alterAnswers(path, (prepared) => ({ ...prepared, ...alter(person) }));

  const { id: userId, evm: ownerAddress } = person;
  await runReadinessPass({ sdk, userId, sessionId: 'altered', ownerAddress });
  expect(captureHandledError).toHaveBeenCalledWith(
    expect.objectContaining({ name: 'NotReviewedError' }),
    expect.objectContaining({ location: 'prediction.account-readiness.session' }),
  );

  const onStepFailed = jest.fn();
  await enableTrading({ platform: 'polymarket', sdk, evmAddress: ownerAddress }, { onStepFailed });
  expect(onStepFailed).toHaveBeenCalledWith(expect.anything(), REFUSAL);
  expect(wallet.signatures()).toBe(0);
  expect(account).toMatchObject(missing);
});

test('a wallet that has to be ordered with a signature is', async () => {
  const { person, sandbox, result } = await renderAppHook(() => useNuvraSDK().sdk, { ready: false });
  const wallet = alterAnswers(/setup\/prepare$/, (prepared) => ({
    ...prepared,
    typedData: deploymentToSign,
    noUserSignatureRequired: false,
  }));
  const onFlowComplete = jest.fn();
  const account = { sdk: result.current, evmAddress: person.evm };
  await enableTrading({ platform: 'polymarket', ...account }, { onFlowComplete });
  expect(onFlowComplete).toHaveBeenCalled();
  // With the login and the approvals.
  expect(wallet.signatures()).toBe(3);
  expect(venueAccountOf(sandbox, person.id)).toMatchObject({ isDeployed: true, isApproved: true });
});
