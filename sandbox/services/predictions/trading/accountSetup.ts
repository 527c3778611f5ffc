import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import { backend, bodyOf, digest, needText } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { personByEmail, requireCaller } from '../../../world/people/people.ts';
import { missingApprovals } from '../../../world/venue/approvals.ts';
import { noteNewWallet } from '../../../world/venue/relayer.ts';
import { venueAccountOf } from '../../../world/venue/venueAccount.ts';
import {
  areApprovalsOut,
  delayApprovals,
  deployDepositWallet,
  depositWalletOf,
  giveOldSafe,
  giveStrayUsdc,
  giveUsdce,
  grantDueApprovals,
  readinessOf,
  submitApprovals,
} from '../../../world/venue/venueSetup.ts';
import { loginToSign, needSignature } from '../../../world/venue/venueSigning.ts';
import { prepareBatch, takeBatch } from './walletBatches.ts';

const PATH = '/v1/predictions';

/** Getting a person's account on the venue ready: its wallet, the login and the approvals. */
export function accountSetup(sandbox: Sandbox): void {
  sandbox.onTick(500, () => grantDueApprovals(sandbox));

  backend(sandbox, (routes) => {
    routes.get(`/v1${predictionsPaths.setupStatus}`, (c) => {
      const person = requireCaller(sandbox, c);
      const { isAuthorized, isDeployed, isApproved } = readinessOf(sandbox, person.id);
      const afterDeployment = isAuthorized ? 'APPROVALS_REQUIRED' : 'AUTH_REQUIRED';
      const tradeReady = isAuthorized && isDeployed && isApproved;
      return c.json({
        proxyAddress: isDeployed ? depositWalletOf(sandbox, person.id) : null,
        proxyDeployed: isDeployed,
        credentialsStored: isAuthorized,
        tradeReady,
        needsApproval: !isApproved,
        approved: isApproved,
        nextAction: tradeReady ? null : isDeployed ? afterDeployment : 'SETUP_REQUIRED',
      });
    });
    routes.post(`${PATH}/setup/prepare`, (c) => {
      const person = requireCaller(sandbox, c);
      return c.json({
        proxyAddress: depositWalletOf(sandbox, person.id),
        noSetupRequired: venueAccountOf(sandbox, person.id).isDeployed,
        noUserSignatureRequired: true,
      });
    });
    routes.post(`${PATH}/setup/execute`, (c) => {
      const proxyAddress = deployDepositWallet(sandbox, requireCaller(sandbox, c));
      noteNewWallet(sandbox, proxyAddress);
      return c.json({ success: true, proxyAddress });
    });

    routes.post(`${PATH}/auth`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { address } = await bodyOf(c);
      const signer = typeof address === 'string' ? address : addressesOf(sandbox, person.id).evm;
      return c.json({ typedData: loginToSign(signer, String(Math.floor(sandbox.now() / 1000))) });
    });
    routes.post(`${PATH}/auth/verify`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const typedData = loginToSign(needText(body, 'signerAddress'), String(body.timestamp));
      await needSignature(sandbox, person.id, typedData, body.signature);
      venueAccountOf(sandbox, person.id).isAuthorized = true;
      return c.json({ success: true });
    });

    routes.post(`${PATH}/approvals/status`, (c) => {
      const { isApproved } = readinessOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({
        approved: isApproved,
        needsApproval: !isApproved,
        nextAction: isApproved ? null : 'APPROVALS_REQUIRED',
      });
    });
    routes.post(`${PATH}/approvals/prepare`, (c) => {
      const person = requireCaller(sandbox, c);
      const { isApproved } = readinessOf(sandbox, person.id);
      if (isApproved || areApprovalsOut(sandbox, person.id)) return c.json(null);
      const missing = missingApprovals(sandbox, depositWalletOf(sandbox, person.id));
      return c.json({ ...prepareBatch(sandbox, person, missing), approvalType: 'deposit_wallet_batch' });
    });
    routes.post(`${PATH}/approvals/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      await takeBatch(sandbox, person, body);
      submitApprovals(sandbox, person.id);
      return c.json({ success: true, hash: `0x${digest('approvals', person.id, body.nonce)}` });
    });
  });

  addLever(sandbox, {
    path: '/setup/late-approvals',
    name: 'Delay approvals',
    about: 'The approvals of a new trading account take effect only after this time. 0 ends it.',
    fields: { delayMs: field.number('Milliseconds', { example: '10000' }) },
    run({ delayMs }) {
      delayApprovals(sandbox, delayMs);
      return { message: `Approvals take ${delayMs} ms.` };
    },
  });
  addLever(sandbox, {
    path: '/setup/usdce',
    name: 'Give USDC.e',
    about:
      'Puts the dollars of earlier days into the wallet that somebody trades from. The app offers to convert them.',
    fields: { email: field.email('Person'), amount: field.number('Dollars', { example: '15' }) },
    run({ email, amount }) {
      giveUsdce(sandbox, personByEmail(sandbox, email).person, BigInt(Math.round(amount * 1e6)));
      return { message: `${email} has ${amount} USDC.e more to trade from.` };
    },
  });
  addLever(sandbox, {
    path: '/setup/stray-usdc',
    name: 'Pay plain USDC into a trading account',
    about: 'As exchanges do when somebody gives them its address. The app offers to move it out.',
    fields: { email: field.email('Person'), amount: field.number('Dollars', { example: '12' }) },
    run({ email, amount }) {
      giveStrayUsdc(sandbox, personByEmail(sandbox, email).person, BigInt(Math.round(amount * 1e6)));
      return { message: `${email} has ${amount} USDC more in the trading account.` };
    },
  });
  addLever(sandbox, {
    path: '/setup/old-safe',
    name: 'Give an old Safe',
    about:
      'Before their first sign-in: makes somebody a trader of earlier days, with money and two positions left in a Safe.',
    fields: { email: field.email('Person') },
    run({ email }) {
      const safe = giveOldSafe(sandbox, personByEmail(sandbox, email).person);
      return {
        message: `${email} has 40 pUSD, 15 USDC.e and two positions in the Safe ${safe}.`,
        data: { safe },
      };
    },
  });
}
