/*
 * Answers for the bridge inside the sandbox: quotes, signed authorization of withdrawals from
 * Hyperliquid, transfer status, currency lists and app fees, plus levers that make it misbehave.
 * Quotes and the course of a transfer are worked out in neighbouring modules, to which the
 * handlers here pass checked input. Authorizing finds a bridge request by its id and marks that
 * shared object, so the request has to exist first. App fees depend on a set of addresses that
 * have already claimed.
 */
import { backend, bodyOf, type Json, needText, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { deploy } from '../../world/chains/evm/contracts.ts';
import { NETWORKS } from '../../world/chains/evm/networks.ts';
import { BRIDGE_CONTRACTS, depository } from '../../world/chains/evm/relayDepository.ts';
import { CHAIN_TOKENS } from '../../world/chains/tokens.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { transactionHash } from '../../world/money/holdings.ts';
import { isSignedBy } from '../../world/money/signatures.ts';
import { personByEmail, requireCaller } from '../../world/people/people.ts';
import { BRIDGE_MISHAPS, bridgeRequests, bridgeStatus, steerBridges } from './bridgeRequests.ts';
import { nameBridged } from './chainPlatform.ts';
import { nonceMapping } from './relayHyperliquid.ts';
import {
  describeCurrency,
  QUOTE_ODDITIES,
  quote,
  RELAY_CHAIN_NAMES,
  RELAY_CHAINS,
  RELAY_CURRENCIES,
  relayAddressOf,
  steerQuotes,
} from './relayQuotes.ts';

/** Claims of app fees, by claiming address. */
const claims = defineState(() => new Set<string>());

/**
 * Deploys every bridge contract on each network, then adds the levers and the routes. The
 * authorize route sits on the app itself and asks for no caller, so the signature is what ties it
 * to a person.
 */
export function relay(sandbox: Sandbox): void {
  for (const { name } of Object.values(NETWORKS)) {
    for (const contract of BRIDGE_CONTRACTS) deploy(sandbox, name, contract, depository);
  }
  addLevers(sandbox);
  // The one address of the bridge that the app calls itself, not through the backend.
  sandbox.app.post('/relay/authorize', async (c) => {
    // A body that can't be read becomes an empty object and so ends in the same 404 as an unknown
    // id.
    const { id, wallet, nonce } = await bodyOf(c).catch((): Json => ({}));
    const request = bridgeRequests(sandbox).get(String(id));
    // The wallet must equal the request's user exactly, letter case included, and a nonce sent as
    // text, such as '7', is turned away.
    if (request?.from.chain !== 'hyperliquid' || request.user !== wallet || !Number.isInteger(nonce)) {
      return c.json({ message: 'Request not found' }, 404);
    }
    // Its sender says which transfer it is, but some quotes count only for the one that they have named.
    const isNamed = hasHabit(
      sandbox,
      'bridge-insists-on-its-nonce',
      nameBridged(request.from, request.amount),
    );
    if (isNamed && request.nonce !== nonce) return c.json({ message: 'Nonce mismatch' }, 400);
    // The comparison is strict, so a quote still counts at the very moment of expiresAt.
    if (sandbox.now() > request.expiresAt) return c.json({ message: 'Quote expired' }, 400);
    // The posted nonce replaces the quoted one in the message that is checked. If the quote said 5
    // and the sender posts 7, the signature must cover 7, unless the habit above has already
    // refused the mismatch.
    if (
      !(await isSignedBy(
        request.user,
        nonceMapping({ ...request, nonce: Number(nonce) }),
        c.req.query('signature'),
      ))
    ) {
      return c.json({ message: 'Invalid signature' }, 400);
    }
    // Reached only after every check, so a refused try leaves the request unauthorized.
    request.isAuthorized = true;
    return c.json({ requestId: request.id });
  });
  backend(sandbox, (routes) => {
    routes.post('/relay/quote', async (c) => {
      // The quote is made for the person who calls, whatever user the body names.
      const { id } = requireCaller(sandbox, c);
      return c.json(quote(sandbox, id, await bodyOf(c), false));
    });
    routes.post('/relay/deposit-address-quote', async (c) => {
      const { id } = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needText(body, 'refundTo');
      return c.json(quote(sandbox, id, body, true));
    });
    routes.get('/relay/chains', (c) =>
      c.json({
        chains: RELAY_CHAIN_NAMES.map((name) => ({
          id: RELAY_CHAINS[name].id,
          name,
          displayName: RELAY_CHAINS[name].name,
          vmType: name === 'solana' ? 'svm' : name === 'hyperliquid' ? 'hypevm' : 'evm',
          disabled: false,
        })),
      }),
    );
    routes.post('/relay/currencies', async (c) => {
      const { chainIds, term } = await bodyOf(c);
      const wanted = typeof term === 'string' ? term.toLowerCase() : '';
      // Without an array of chainIds all chains match, while an empty array matches none; [8453]
      // keeps the tokens on Base. The term may occur anywhere in symbol, name or address, in
      // either case.
      const matching = RELAY_CURRENCIES.filter(
        (token) =>
          (!Array.isArray(chainIds) || chainIds.includes(RELAY_CHAINS[token.chain].id)) &&
          `${token.symbol} ${token.name} ${relayAddressOf(token)}`.toLowerCase().includes(wanted),
      );
      return c.json(matching.map(describeCurrency));
    });
    routes.get('/relay/status/:id', (c) => c.json(bridgeStatus(sandbox, c.req.param('id'))));
    routes.get('/relay/app-fees/:address/balances', (c) => {
      requireCaller(sandbox, c);
      return c.json({ balances: feesOf(sandbox, c.req.param('address')) });
    });
    routes.post('/relay/app-fees/:address/claim', async (c) => {
      requireCaller(sandbox, c);
      const address = c.req.param('address');
      const body = await bodyOf(c);
      needText(body, 'recipient');
      // This has to come before the address joins the claims, because feesOf returns nothing for a
      // claimed address. A second claim therefore ends in 422.
      if (feesOf(sandbox, address).length === 0)
        throw new Refusal(422, 'NOTHING_TO_CLAIM', 'There are no fees to claim.');
      claims(sandbox).add(address.toLowerCase());
      return c.json({ success: true, txHash: transactionHash('base', 'app-fees', address) });
    });
  });
}

/**
 * Every address has the same fee until it claims: 1250000 units, which at 6 decimals are 1.25.
 * Claims are stored and looked up in lower case, so another spelling of an address doesn't bring
 * its fee back.
 */
function feesOf(sandbox: Sandbox, address: string): Json[] {
  if (claims(sandbox).has(address.toLowerCase())) return [];
  const usdc = CHAIN_TOKENS.find((token) => token.chain === 'base' && token.symbol === 'USDC');
  return usdc
    ? [{ currency: describeCurrency(usdc), amount: '1250000', amountFormatted: '1.25', amountUsd: '1.25' }]
    : [];
}

/**
 * Each lever turns the email into a person's id and steers the bridge for that person alone. The
 * DELETE levers call the same functions without a last argument, which ends the mishap or oddity.
 */
function addLevers(sandbox: Sandbox): void {
  const email = field.email('Person');
  addLever(sandbox, {
    path: '/bridges',
    name: 'Let transfers over the bridge go wrong',
    about: 'What this person sends over the bridge stays on its way, fails, or comes back.',
    fields: { email, mishap: field.oneOf('Mishap', BRIDGE_MISHAPS) },
    run({ email, mishap }) {
      steerBridges(sandbox, personByEmail(sandbox, email).person.id, mishap);
      return { message: `The bridge now does this to ${email}: ${mishap}.` };
    },
  });
  addLever(sandbox, {
    path: '/bridges',
    method: 'DELETE',
    name: 'Let transfers over the bridge arrive again',
    about: 'What was held back arrives, too.',
    fields: { email },
    run({ email }) {
      steerBridges(sandbox, personByEmail(sandbox, email).person.id);
      return { message: `The bridge delivers for ${email} again.` };
    },
  });
  addLever(sandbox, {
    path: '/bridges/quotes',
    name: 'Spoil quotes of the bridge',
    about:
      'This person is quoted a payment in two steps, another recipient or amount, or gets no request id.',
    fields: { email, oddity: field.oneOf('Oddity', QUOTE_ODDITIES) },
    run({ email, oddity }) {
      steerQuotes(sandbox, personByEmail(sandbox, email).person.id, oddity);
      return { message: `The bridge now quotes ${email} this: ${oddity}.` };
    },
  });
  addLever(sandbox, {
    path: '/bridges/quotes',
    method: 'DELETE',
    name: 'Mend quotes of the bridge',
    about: 'This person is quoted what they ask for.',
    fields: { email },
    run({ email }) {
      steerQuotes(sandbox, personByEmail(sandbox, email).person.id);
      return { message: `The bridge quotes ${email} properly again.` };
    },
  });
}
