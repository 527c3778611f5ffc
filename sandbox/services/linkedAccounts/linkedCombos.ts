/*
 * Takes a combo of a linked account from the request for a quote through reading and signing to
 * cancelling. Only the request checks that the account is ready to trade. The later steps look the
 * execution up by its id together with the account's holder. The device signs the typed data kept
 * in the execution, and the signature is checked against that.
 */
import type { Context } from 'hono';
import { backend, bodyOf, createRepeats, idOf, needLinkedKey } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import {
  acceptComboSignature,
  cancelCombo,
  comboExecutionRecord,
  needCombo,
  readCombo,
  requestCombo,
} from '../../world/venue/comboExecutions.ts';
import { needSignedBy } from '../../world/venue/linkedAccounts.ts';
import { ACCOUNT, addressed } from './addressed.ts';
import { needReady } from './linkedReadiness.ts';

const cancellations = defineState(() => createRepeats<{ success: boolean }>());

/** Combos of a linked account, signed by its key on the device. */
export function linkedCombos(sandbox: Sandbox): void {
  const path = `${ACCOUNT}/combos/rfqs`;
  const named = (c: Context) => {
    const { account } = addressed(sandbox, c);
    return { account, execution: needCombo(sandbox, account.holder, idOf(c)) };
  };

  backend(sandbox, (routes) => {
    routes.post(path, async (c) => {
      const { person, account } = addressed(sandbox, c);
      needReady(sandbox, account);
      const { holder, signer, signatureType } = account;
      const trader = { person, holder, signer, signatureType };
      return c.json(comboExecutionRecord(requestCombo(sandbox, trader, await bodyOf(c), needLinkedKey(c))));
    });
    routes.get(`${path}/:id`, (c) =>
      c.json(comboExecutionRecord(readCombo(sandbox, addressed(sandbox, c).account.holder, idOf(c)))),
    );
    routes.post(`${path}/:id/signature`, async (c) => {
      const { account, execution } = named(c);
      // The key itself is not used here, but a request without one must not get further.
      needLinkedKey(c);
      // The check comes before the acceptance below, so a bad signature leaves the execution as it
      // was.
      needSignedBy(account.signer, { typedData: execution.typedData }, (await bodyOf(c)).signature);
      acceptComboSignature(sandbox, execution);
      return c.json(comboExecutionRecord(execution));
    });
    routes.post(`${path}/:id/cancel`, (c) => {
      const { account, execution } = named(c);
      const cancel = () => cancelCombo(execution);
      // The execution id goes along with the key, so a repeated cancel is matched to the combo it
      // was meant for and answered with what was made the first time.
      return c.json(
        cancellations(sandbox).once(account.holder, needLinkedKey(c), execution.executionId, cancel).made,
      );
    });
  });
}
