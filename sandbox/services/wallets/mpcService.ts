/*
 * Creates wallets for signed-in people, signs with their keys and manages the approval key that
 * guards each wallet. Routes for one wallet go through onWallet, which finds the caller, checks
 * that the wallet is theirs and hands over the parsed body. Once a wallet has an approval key,
 * signing, rotating and exporting need an approval checked against it. The handlers change the
 * wallet object itself, so a key or backup set by one request is what the next one meets.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base64 } from '@scure/base';
import type { Context } from 'hono';
import { isRecord, readText, type UnknownRecord } from '../../../src/core/records.ts';
import type { Sandbox } from '../../sandbox.ts';
import { isApproved, sealFor } from '../../world/people/approvals.ts';
import { signHash } from '../../world/people/keys.ts';
import { requireCaller } from '../../world/people/people.ts';
import { ensureWallets, type Wallet, wallets, walletsOf } from '../../world/people/wallets.ts';

/** Holds everybody's wallet keys and signs with them. */
export function mpcService(sandbox: Sandbox): void {
  const { app } = sandbox;
  const chance = sandbox.chance('high s');
  const fail = (c: Context, status: 400 | 403 | 404, error: string) =>
    c.json({ success: false, error }, status);

  /** Answers for a wallet of the caller's own; anybody else's does not exist for them. */
  const onWallet =
    (answer: (c: Context, wallet: Wallet, body: UnknownRecord) => Response | Promise<Response>) =>
    async (c: Context) => {
      const person = requireCaller(sandbox, c);
      const wallet = wallets(sandbox).get(c.req.param('id') ?? '');
      if (wallet?.personId !== person.id) return fail(c, 404, 'Wallet not found');
      // A missing or malformed body becomes an empty object, so routes without a body can share
      // this wrapper and the others check the fields they need.
      const body: unknown = await c.req.json().catch(() => undefined);
      return answer(c, wallet, isRecord(body) ? body : {});
    };

  app.post('/api/v1/wallets', (c) => {
    const person = requireCaller(sandbox, c);
    const { alreadyExists } = ensureWallets(sandbox, person.id);
    // The names rest on the order in which walletsOf lists the wallets: EVM, Sui, Solana.
    const [evm, sui, solana] = walletsOf(sandbox, person.id);
    if (!alreadyExists) {
      sandbox.tell(`Wallets of ${person.email}: ${evm?.address} (EVM), ${solana?.address} (Solana)`);
    }
    return c.json({
      success: true,
      data: {
        evmWalletId: evm?.id,
        evmAddress: evm?.address,
        evmPublicKey: evm?.publicKey,
        solanaWalletId: solana?.id,
        solanaAddress: solana?.address,
        solanaPublicKey: solana?.publicKey,
        suiWalletId: sui?.id,
        suiAddress: sui?.address,
        suiPublicKey: sui?.publicKey,
        alreadyExists,
      },
    });
  });

  app.get('/api/v1/wallets', (c) =>
    c.json({ success: true, data: walletsOf(sandbox, requireCaller(sandbox, c).id).map(describe) }),
  );

  app.get(
    '/api/v1/wallets/:id',
    onWallet((c, wallet) => c.json({ success: true, data: describe(wallet) })),
  );

  app.delete(
    '/api/v1/wallets/:id',
    onWallet((c, wallet) => {
      wallets(sandbox).delete(wallet.id);
      return c.json({ success: true });
    }),
  );

  app.post(
    '/api/v1/wallets/:id/sign',
    onWallet((c, wallet, { messageHash, approval }) => {
      const message = readBase64(messageHash);
      if (!message) return fail(c, 400, 'messageHash must be base64');
      // The wallet's approval is its registered key, while the one in the body is the proof for
      // this request; the new name keeps them apart.
      const { approval: key } = wallet;
      // The device vouches for the hash itself or, for a longer message, for its SHA-256.
      const vouchedFor = [String(messageHash), base64.encode(sha256(message))];
      // A wallet without an approval key signs for its owner without further proof. Otherwise the
      // approval must fit this action, this wallet and one of the two hashes.
      const isVouchedFor = (hash: string) =>
        !key ||
        isApproved(sandbox, approval, key, { action: 'sign', walletId: wallet.id, messageHash: hash });
      if (!vouchedFor.some(isVouchedFor)) return fail(c, 403, 'Approval needed');
      // Only secp256k1 needs a ready 32-byte hash; ed25519 takes a message of any length. As this
      // follows the approval check, an unapproved request gets 403 whatever its length.
      if (wallet.curve === 'secp256k1' && message.length !== 32) {
        return fail(c, 400, 'messageHash must be 32 bytes');
      }
      const signature =
        wallet.curve === 'secp256k1'
          ? signHash(message, wallet.privateKey, chance.next() < 0.5)
          : ed25519.sign(message, wallet.privateKey);
      return c.json({ success: true, data: { signature: base64.encode(signature) } });
    }),
  );

  app.post(
    '/api/v1/wallets/:id/approval-key',
    onWallet((c, wallet, { approvalPublicKey, curve }) => {
      // This route sets the first key only. A later one has to go through rotate, which asks for
      // approval by the key in place.
      if (wallet.approval) return fail(c, 403, 'This wallet has an approval key');
      if (!readBase64(approvalPublicKey) || curve !== wallet.curve)
        return fail(c, 400, 'Not a key for this wallet');
      wallet.approval = { publicKey: String(approvalPublicKey), curve: wallet.curve };
      return c.json({ success: true });
    }),
  );

  app.post(
    '/api/v1/wallets/:id/approval-key/rotate',
    onWallet((c, wallet, { newApprovalPublicKey, approval }) => {
      const publicKey = readText(newApprovalPublicKey);
      if (!publicKey || !readBase64(publicKey)) return fail(c, 400, 'Not a key');
      // The approval has to name the new key as well, and is checked against the old one, which is
      // still in place here.
      const expected = { action: 'rotate', walletId: wallet.id, newApprovalPublicKey: publicKey };
      if (!wallet.approval || !isApproved(sandbox, approval, wallet.approval, expected)) {
        return fail(c, 403, 'Approval needed');
      }
      // Only the public key changes; the curve stays that of the wallet.
      wallet.approval = { ...wallet.approval, publicKey };
      return c.json({ success: true });
    }),
  );

  app.post(
    '/api/v1/wallets/:id/export-key',
    onWallet((c, wallet, { approval }) => {
      // Unlike signing, an export is refused when there is no approval key, since the private key
      // is sealed for that very key.
      const expected = { action: 'export', walletId: wallet.id };
      if (!wallet.approval || !isApproved(sandbox, approval, wallet.approval, expected)) {
        return fail(c, 403, 'Approval needed');
      }
      return c.json({ success: true, data: sealFor(wallet.approval, wallet.privateKey) });
    }),
  );

  app.post(
    '/api/v1/wallets/:id/approval-key/backup',
    onWallet((c, wallet, { encrypted_key, nonce }) => {
      // The nonce must decode to exactly 12 bytes. Both values are kept as the text that was sent,
      // and a new backup replaces the old one.
      if (!readBase64(encrypted_key) || readBase64(nonce)?.length !== 12) return fail(c, 400, 'Not a backup');
      wallet.backup = { encrypted_key: String(encrypted_key), nonce: String(nonce) };
      return c.json({ success: true });
    }),
  );

  app.get(
    '/api/v1/wallets/:id/approval-key/backup',
    onWallet((c, wallet) =>
      wallet.backup ? c.json({ success: true, data: wallet.backup }) : fail(c, 404, 'No backup'),
    ),
  );

  // The wallet's id comes in the body and not in the path, so onWallet doesn't fit and the
  // ownership check is made here, with the same 404.
  app.post('/api/v1/recovery/send', async (c) => {
    const person = requireCaller(sandbox, c);
    const { walletId, email } = (await c.req.json()) as UnknownRecord;
    if (wallets(sandbox).get(String(walletId))?.personId !== person.id)
      return fail(c, 404, 'Wallet not found');
    sandbox.tell(`Recovery mail to ${email}`);
    return c.json({ success: true });
  });
}

/**
 * Fields are picked one by one, which keeps the private key and the backup out of the answers.
 */
const describe = ({ id, address, chain, curve, publicKey, approval }: Wallet) => ({
  id,
  address,
  chain,
  curve,
  publicKey,
  approvalPublicKey: approval?.publicKey,
});

/**
 * Gives undefined for anything but a non-empty string of valid base64, so callers turn all bad
 * input into a refusal with one check.
 */
function readBase64(value: unknown): Uint8Array | undefined {
  try {
    return typeof value === 'string' && value !== '' ? base64.decode(value) : undefined;
  } catch {
    return undefined;
  }
}
