/*
 * Handles orders in two steps. Preparing stores a ticket under an id derived from its hash and
 * returns the typed data, and submitting finds that ticket again, checks the device's signature
 * and places the order. The stored tickets and the record of repeated requests are the shared
 * state, kept per sandbox. Submissions and cancellations both go through the repeats, under the
 * person and the linked key. Listing and reading orders leave that state alone.
 */
import {
  backend,
  bodyOf,
  createRepeats,
  idOf,
  type Json,
  needLinkedKey,
  notFound,
  Refusal,
} from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { steering } from '../../world/money/steering.ts';
import { linkedAccountRecord, needSignedBy } from '../../world/venue/linkedAccounts.ts';
import { answerWithoutOrder } from '../../world/venue/missingOrders.ts';
import {
  cancelTickets,
  findOrder,
  holdLateAnswer,
  type OrderTicket,
  orderRecord,
  prepareTicket,
  submitTicket,
  submitUnderKey,
} from '../../world/venue/orderTickets.ts';
import { liveOrdersOf, preparationId } from '../../world/venue/venueAccount.ts';
import { ACCOUNT, addressed } from './addressed.ts';
import { needAuthenticated, needReady } from './linkedReadiness.ts';

/**
 * Prepared tickets stay in the map after they are submitted or expire. A repeated submission
 * relies on this, because it has to find its ticket before it can get the earlier answer.
 */
const state = defineState(() => ({
  prepared: new Map<string, { accountId: string; ticket: OrderTicket; expiresAt: number }>(),
  repeats: createRepeats<Json>(),
}));

/** The orders of a linked account: the backend prepares and submits, the device signs. */
export function linkedOrders(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post(`${ACCOUNT}/order-preparations`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      needReady(sandbox, account);
      const ticket = prepareTicket(sandbox, person, account.holder, await bodyOf(c), account);
      const id = preparationId(ticket.hash);
      // Measured on the sandbox's clock, as is the check at submission.
      const expiresAt = sandbox.now() + steering(sandbox).preparationMs;
      const { accountId, signerAddress, funderAddress, signatureType } = linkedAccountRecord(
        sandbox,
        account,
      );
      state(sandbox).prepared.set(id, { accountId, ticket, expiresAt });
      return c.json({
        preparationId: id,
        orderHash: ticket.hash,
        expiresAt: new Date(expiresAt).toISOString(),
        typedData: ticket.typedData,
        account: { accountId, signerAddress, funderAddress, signatureType },
      });
    });
    routes.post(`${ACCOUNT}/orders`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      const key = needLinkedKey(c);
      const body = await bodyOf(c);
      const prepared = state(sandbox).prepared.get(String(body.preparationId));
      // An unknown id and an id prepared for another account get the same answer. Past this line
      // prepared is certain to exist.
      if (prepared?.accountId !== account.accountId) throw notFound('This prepared order');
      const { ticket, expiresAt } = prepared;
      // Checked against the stored ticket and outside the repeats, so a repeat needs a valid
      // signature too.
      needSignedBy(account.signer, { typedData: ticket.typedData }, body.signature);
      const { made } = state(sandbox).repeats.once(person.id, key, ticket.hash, () => {
        // The expiry is tested inside the callback, so it matters only when the order is first
        // made. A repeat that arrives after the quote has expired still gets the first answer
        // instead of a refusal.
        if (expiresAt <= sandbox.now()) {
          throw new Refusal(409, 'ORDER_PREPARATION_EXPIRED', 'The order quote expired.');
        }
        return submitUnderKey(sandbox, person, key, () => submitTicket(sandbox, person, ticket));
      });
      // The wait comes after the order has been made, so a client that gives up in the meantime
      // may still have an order.
      await holdLateAnswer(sandbox);
      return c.json(made);
    });
    routes.post(`${ACCOUNT}/orders/cancel`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      const key = needLinkedKey(c);
      const { orderIds } = await bodyOf(c);
      if (!Array.isArray(orderIds)) throw new Refusal(400, 'INVALID_REQUEST', 'orderIds is required.');
      // Only authentication is asked for, so orders can be cancelled and listed while approvals
      // are missing.
      needAuthenticated(sandbox, account);
      const cancel = () => cancelTickets(sandbox, account.holder, orderIds);
      return c.json(state(sandbox).repeats.once(person.id, key, orderIds, cancel).made);
    });
    routes.get(`${ACCOUNT}/orders`, (c) => {
      const { account } = addressed(sandbox, c);
      needAuthenticated(sandbox, account);
      return c.json({
        orders: liveOrdersOf(sandbox, account.holder).map((one) => orderRecord(sandbox, one)),
      });
    });
    routes.get(`${ACCOUNT}/orders/:id`, (c) => {
      const { person, account } = addressed(sandbox, c);
      const order = findOrder(sandbox, account.holder, idOf(c));
      return order ? c.json(orderRecord(sandbox, order)) : answerWithoutOrder(sandbox, person.email);
    });
  });
}
