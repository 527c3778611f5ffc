/*
 * Lets a caller attach wallets to their profile by signing a message, through routes on the
 * sandbox backend. A POST to the challenge path stores the message under a new id; a second POST
 * names that id, brings the signatures, uses up the challenge and writes the link. Both steps
 * share the sandbox's state, where challenges are kept by id and links by person. Listing and
 * deleting work on that same array of links.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { base58 } from '@scure/base';
import { getAddress, type Hex, hashMessage, isAddress } from 'viem';
import { backend, bodyOf, idOf, needText, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { signerOf } from '../../world/chains/evm/signatures.ts';
import { requireCaller } from '../../world/people/people.ts';

interface Challenge {
  personId: string;
  address: string;
  solanaAddress?: string;
  message: string;
  expiresAt: number;
}

interface WalletLink {
  accountId: string;
  address: string;
  label: string;
  /** The wallet was the sign-in of an earlier profile, which now belongs to this one. */
  legacyUserId?: string;
}

const VALID_MS = 5 * 60_000;
const PATH = '/wallet-links';

/** Its wallet has no account on the venue, but an earlier profile here. */
export const PHRASE_WITHOUT_ACCOUNTS =
  'street bicycle chunk arena mix uncover town dawn unaware mountain glove beef';
const EARLIER_PROFILES = new Map([['0x891104BE5C2B7660A2fc0f55FbC2E099d35547BB', '41']]);

const state = defineState(() => ({
  asked: 0,
  challenges: new Map<string, Challenge>(),
  /** By person. */
  links: new Map<string, WalletLink[]>(),
}));

export const walletLinksOf = (sandbox: Sandbox, personId: string): WalletLink[] =>
  state(sandbox).links.get(personId) ?? [];

const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

/**
 * getAddress brings every letter case of an address to one checksummed form. The later comparisons
 * with === and the map lookup depend on that.
 */
function needWallet(address: string): string {
  if (!isAddress(address)) throw invalid('address must be an EVM address.');
  return getAddress(address);
}

/**
 * Text that is not base58 becomes an empty array instead of an exception, so callers find bad
 * input by checking the length.
 */
function decode(text: unknown): Uint8Array {
  try {
    return base58.decode(String(text));
  } catch {
    return new Uint8Array();
  }
}

function isSolanaSignature({ solanaAddress, message }: Challenge, signature: unknown): boolean {
  const [key, bytes] = [decode(solanaAddress), decode(signature)];
  // The length is tested first because verify throws on a signature of the wrong size. The key
  // needs no test here: its 32 bytes were checked when the challenge was made.
  return bytes.length === 64 && ed25519.verify(bytes, new TextEncoder().encode(message), key);
}

/** Wallets that people have made elsewhere and proved to be theirs. */
export function walletLinks(sandbox: Sandbox): void {
  sandbox.tell(`Test phrase that owns none: ${PHRASE_WITHOUT_ACCOUNTS}`);

  backend(sandbox, (routes) => {
    // This family says what went wrong in a plain text.
    routes.onError((error) => {
      // Other errors are thrown on, so they do not pass for a refusal with a status of its own.
      if (!(error instanceof Refusal)) throw error;
      return Response.json({ error: error.message }, { status: error.status });
    });

    routes.get(PATH, (c) => c.json({ wallets: walletLinksOf(sandbox, requireCaller(sandbox, c).id) }));
    routes.post(`${PATH}/challenge`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const address = needWallet(needText(body, 'address'));
      const solanaAddress = body.solanaAddress === undefined ? undefined : needText(body, 'solanaAddress');
      if (solanaAddress && decode(solanaAddress).length !== 32) {
        throw invalid('solanaAddress must be a Solana address.');
      }
      const { challenges } = state(sandbox);
      // The counter is the only input of the id that differs when the same person asks again for
      // the same address.
      state(sandbox).asked += 1;
      const challengeId = stableId('wallet link', person.id, address, state(sandbox).asked);
      const message = `Link this wallet to your Nuvra profile.\n\nProfile: ${person.id}\nWallet: ${address}\nNonce: ${challengeId}`;
      const expiresAt = sandbox.now() + VALID_MS;
      challenges.set(challengeId, { personId: person.id, address, solanaAddress, message, expiresAt });
      return c.json({ challengeId, message, userId: person.id, address });
    });
    routes.post(PATH, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const { challenges, links } = state(sandbox);
      const challengeId = needText(body, 'challengeId');
      const challenge = challenges.get(challengeId);
      // An unknown id gives undefined here, which differs from any person's id, so it is refused
      // just like someone else's challenge. A challenge made at time 0 still works at 299,999 ms
      // and is refused at 300,000.
      if (challenge?.personId !== person.id || challenge.expiresAt <= sandbox.now()) {
        throw new Refusal(409, 'CHALLENGE_EXPIRED', 'This wallet proof has expired. Please try again.');
      }
      // Removed before the signatures are checked, so a challenge allows one attempt; after a
      // wrong signature the app has to ask for a new one.
      challenges.delete(challengeId);
      const { address, solanaAddress, message } = challenge;
      // hashMessage adds the personal-message prefix of EIP-191, so a signature over the bare
      // text's hash does not match.
      const isOwner = signerOf(hashMessage(message), String(body.signature) as Hex) === address;
      if (!isOwner || (solanaAddress && !isSolanaSignature(challenge, body.solanaSignature))) {
        throw new Refusal(400, 'SIGNATURE_INVALID', 'The wallet signature is not valid.');
      }
      const legacyUserId = EARLIER_PROFILES.get(address);
      const wallet: WalletLink = {
        accountId: stableId('wallet link', person.id, address),
        address,
        label: typeof body.label === 'string' ? body.label : `Wallet ${address.slice(-4)}`,
        ...(legacyUserId && { legacyUserId }),
      };
      // One link per address: linking a wallet again replaces the old entry, moves it to the end
      // and takes the new label. Its accountId is made from the same inputs as before.
      const others = walletLinksOf(sandbox, person.id).filter((link) => link.address !== address);
      links.set(person.id, [...others, wallet]);
      return c.json({ wallet }, 201);
    });
    routes.delete(`${PATH}/:id`, (c) => {
      const person = requireCaller(sandbox, c);
      const before = walletLinksOf(sandbox, person.id);
      const rest = before.filter(({ accountId }) => accountId !== idOf(c));
      // An equal length means that no link had this id, so nothing is written.
      if (rest.length === before.length) throw notFound('This wallet link');
      state(sandbox).links.set(person.id, rest);
      return c.json({ unlinked: true });
    });
  });
}
