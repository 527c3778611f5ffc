/*
 * Brings the API of linked accounts together: it registers the neighbouring route groups, then its
 * own routes for listing, discovering, linking and unlinking accounts and for transfers, and
 * finally two levers that disturb or restore transfers. Linking takes two calls. Discovery returns
 * the accounts found for a wallet with typed data to sign, and the second call builds that data
 * again and checks the signature before it links anything. Nothing is kept here between the two,
 * so both must arrive at the same message. Routes below a single account start with addressed,
 * which ties the account in the path to the caller.
 */
import { isAddress } from 'viem';
import { backend, bodyOf, idOf, type Json, needLinkedKey, needText, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { TypedData } from '../../world/money/signatures.ts';
import { requireCaller } from '../../world/people/people.ts';
import {
  prepareTransfer,
  readTransfer,
  steerTransfers,
  submitTransfer,
  TRANSFER_MISHAPS,
} from '../../world/venue/accountTransfers.ts';
import {
  detectAccounts,
  linkAccounts,
  linkedAccountRecord,
  linkedAccountsOf,
  needSignedBy,
  TEST_KEY,
  TEST_PHRASE,
  unlinkAccount,
} from '../../world/venue/linkedAccounts.ts';
import { ACCOUNT, addressed } from './addressed.ts';
import { keyExport } from './keyExport.ts';
import { linkedCombos } from './linkedCombos.ts';
import { linkedOrders } from './linkedOrders.ts';
import { linkedReadiness } from './linkedReadiness.ts';
import { walletLinks } from './walletLinks.ts';

/**
 * ACCOUNT in addressed.ts begins with the same path, so the two have to change together.
 */
const PATH = '/v2/linked-accounts';

/** It names the person, so that nobody else can link with the same signature. */
const ownershipToSign = (personId: string, source: string): TypedData => ({
  domain: { name: 'Nuvra linked accounts', version: '1', chainId: 137 },
  types: {
    LinkAccounts: [
      { name: 'userId', type: 'string' },
      { name: 'source', type: 'address' },
    ],
  },
  primaryType: 'LinkAccounts',
  message: { userId: personId, source: source.toLowerCase() },
});

function needSource(body: Json): string {
  const source = needText(body, 'sourceAddress');
  if (!isAddress(source)) throw new Refusal(400, 'INVALID_REQUEST', 'sourceAddress must be an EVM address.');
  return source;
}

/** Venue accounts that people have made elsewhere and sign for with a key on their device. */
export function linkedAccounts(sandbox: Sandbox): void {
  sandbox.tell(`Test phrase that owns two Polymarket accounts: ${TEST_PHRASE}`);
  sandbox.tell(`The private key of that phrase: ${TEST_KEY}`);
  walletLinks(sandbox);
  keyExport(sandbox);
  linkedReadiness(sandbox);
  linkedOrders(sandbox);
  linkedCombos(sandbox);

  backend(sandbox, (routes) => {
    routes.get(PATH, (c) => {
      const accounts = linkedAccountsOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({ accounts: accounts.map((account) => linkedAccountRecord(sandbox, account)) });
    });
    routes.post(`${PATH}/discover`, async (c) => {
      const person = requireCaller(sandbox, c);
      const source = needSource(await bodyOf(c));
      // A wallet without accounts gets an empty list here and still receives the proof to sign.
      // Linking it is what fails, with a 404.
      const candidates = detectAccounts(sandbox, source).map(({ address, signer, walletType }) => ({
        accountAddress: address,
        signerAddress: signer,
        walletType,
        signingEligibility: 'eligible',
      }));
      return c.json({ candidates, ownershipProof: { typedData: ownershipToSign(person.id, source) } });
    });
    routes.post(PATH, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const source = needSource(body);
      if (body.strategy !== 'all_detected') throw new Refusal(400, 'INVALID_REQUEST', 'Unknown strategy.');
      // The accounts are detected anew from the source address, so a list of candidates sent by
      // the client would have no effect.
      const found = detectAccounts(sandbox, source);
      // This has to come before the signature check, which reads the signer of the first account.
      if (!found[0]) throw new Refusal(404, 'NO_ACCOUNT_DETECTED', 'This wallet has no Polymarket account.');
      // One signature covers the whole list and is checked against the signer of its first
      // account. The message is rebuilt from the caller and the source, so a signature made for
      // another person or another wallet does not fit. The source is lowercased in it, so the
      // letter case may differ between the two calls.
      needSignedBy(
        found[0].signer,
        { typedData: ownershipToSign(person.id, source) },
        body.ownershipSignature,
      );
      // Reached only once the signature has been accepted.
      const linked = linkAccounts(sandbox, person.id, found);
      return c.json({ accounts: linked.map((account) => linkedAccountRecord(sandbox, account)) }, 201);
    });
    routes.delete(ACCOUNT, (c) => {
      const { person, account } = addressed(sandbox, c);
      unlinkAccount(sandbox, person.id, account.accountId);
      return c.body(null, 204);
    });

    routes.post(`${ACCOUNT}/transfers/preparations`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      return c.json(prepareTransfer(sandbox, person.id, account.accountId, await bodyOf(c)));
    });
    routes.post(`${ACCOUNT}/transfers`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      // Submitting asks for the linked key of the request, which preparing and reading do not.
      return c.json(submitTransfer(sandbox, person.id, account.accountId, await bodyOf(c), needLinkedKey(c)));
    });
    routes.get(`${ACCOUNT}/transfers/:id`, (c) => {
      const { person, account } = addressed(sandbox, c);
      return c.json(readTransfer(sandbox, person.id, account.accountId, idOf(c)));
    });
  });

  // Shares its path with the next lever, which is told apart by its DELETE method.
  addLever(sandbox, {
    path: '/account-transfers',
    name: 'Unsettle transfers between accounts',
    about: 'Transfers between prediction accounts get this status, or are made but answered as unreconciled.',
    fields: { mishap: field.oneOf('What happens', TRANSFER_MISHAPS) },
    run({ mishap }) {
      steerTransfers(sandbox, mishap);
      return { message: `Transfers are now ${mishap}.` };
    },
  });
  addLever(sandbox, {
    path: '/account-transfers',
    method: 'DELETE',
    name: 'Settle transfers between accounts',
    about: 'Transfers go through again, and so do those that were held.',
    fields: {},
    run() {
      // Null stands for no mishap and ends what the lever above has set.
      steerTransfers(sandbox, null);
      return { message: 'Transfers go through.' };
    },
  });
}
