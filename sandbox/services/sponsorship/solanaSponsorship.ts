/*
 * Serves sponsored Solana transactions from memory and relays those for which MoonPay pays the
 * fee. An intent is made once per person and key, then takes a signature, and every answer about
 * it is built by recordOf from the intent and the sandbox's clock. Its status therefore moves on
 * by time alone, with no job that updates it. The MoonPay relay keeps no intent: it completes and
 * sends the given transaction within the same request.
 */
import { backend, bodyOf, digest, type Json, needKey, needText, Refusal, stableId } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import {
  completeAndSend,
  platformAccount,
  serviceAccount,
} from '../../world/chains/solana/solanaTransactions.ts';
import { transactionHash } from '../../world/money/holdings.ts';
import { requireCaller } from '../../world/people/people.ts';
import { defineIntents } from './intents.ts';

/** Sponsored Solana transactions of earlier versions of the app, which today's only reads, and MoonPay's fee payer. */

const LIFETIME = 120_000;
/**
 * Milliseconds from submission until the status turns from SIGNED to CONFIRMED.
 */
const CONFIRMED_AFTER = 2500;
const moonPay = serviceAccount('moonpay fee payer');

interface Intent {
  id: string;
  ownerId: string;
  expiresAt: number;
  /**
   * Absent until a signature arrives. Once it is set, expiresAt no longer affects the status.
   */
  submitted?: { at: number; signature: string };
}

const { intents, intentOf } = defineIntents<Intent>();

export function solanaSponsorship(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v2/solana-sponsorship/capabilities', (c) =>
      c.json({ enabled: true, operations: ['transfer', 'close_accounts'] }),
    );
    routes.post('/v2/solana-sponsorship/intents', async (c) => {
      const person = requireCaller(sandbox, c);
      const { operation } = await bodyOf(c);
      if (typeof operation !== 'object' || operation === null) {
        throw new Refusal(400, 'INVALID_REQUEST', 'operation is required.');
      }
      const { byId, creations } = intents(sandbox);
      const key = needKey(c);
      const { made } = creations.once(person.id, key, operation, () => {
        // The id is derived from person and key, so it belongs to that pair and not to the moment
        // of the request.
        const id = stableId('solana intent', person.id, key);
        const intent = { id, ownerId: person.id, expiresAt: sandbox.now() + LIFETIME };
        byId.set(id, intent);
        return intent;
      });
      return c.json(recordOf(sandbox, made), 201);
    });
    routes.get('/v2/solana-sponsorship/intents/:id', (c) => c.json(recordOf(sandbox, intentOf(sandbox, c))));
    routes.post('/v2/solana-sponsorship/intents/:id/submissions', async (c) => {
      const intent = intentOf(sandbox, c);
      const signature = needText(await bodyOf(c), 'userSignatureBase64');
      // Solana signatures are 64 bytes long, so text that decodes to any other length is refused
      // before the intent changes.
      if (Buffer.from(signature, 'base64').length !== 64) {
        throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is invalid.');
      }
      // The first submission stays. A repeat changes neither time nor signature, so the wait for
      // confirmation does not start over.
      intent.submitted ??= { at: sandbox.now(), signature };
      return c.json(recordOf(sandbox, intent));
    });

    routes.get('/gasless/solana/moonpay/config', (c) => c.json({ publicKey: moonPay.address }));
    routes.post('/gasless/solana/moonpay/relay', async (c) => {
      requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needText(body, 'transactionId');
      return c.json({
        signature: completeAndSend(sandbox, needText(body, 'transactionBase64'), [moonPay, platformAccount]),
      });
    });
  });
}

function recordOf(sandbox: Sandbox, { id, expiresAt, submitted }: Intent): Json {
  // Submitted at 10,000, an intent reads SIGNED up to 12,499 and CONFIRMED from 12,500 on.
  const isConfirmed = submitted && sandbox.now() - submitted.at >= CONFIRMED_AFTER;
  const waiting = sandbox.now() < expiresAt ? 'PREPARED' : 'EXPIRED';
  // Transaction and signature are both computed from the id, so repeated reads of one intent agree
  // without storing either.
  return {
    intentId: id,
    status: isConfirmed ? 'CONFIRMED' : submitted ? 'SIGNED' : waiting,
    transactionBase64: Buffer.from(digest('sponsored', id)).toString('base64'),
    expiresAt: new Date(expiresAt).toISOString(),
    signature: submitted ? transactionHash('solana', id) : null,
  };
}
