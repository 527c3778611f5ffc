import { backend, bodyOf, idOf, needLinkedKey } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { requireCaller } from '../../../world/people/people.ts';
import {
  MANAGED_ACCOUNT,
  prepareTransfer,
  readTransfer,
  submitTransfer,
} from '../../../world/venue/accountTransfers.ts';

const PATH = '/v1/predictions/account-transfers';

/** Cash from the managed account to a linked one. */
export function managedTransfers(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post(`${PATH}/preparations`, async (c) =>
      c.json(prepareTransfer(sandbox, requireCaller(sandbox, c).id, MANAGED_ACCOUNT, await bodyOf(c))),
    );
    routes.post(PATH, async (c) => {
      const { id } = requireCaller(sandbox, c);
      return c.json(submitTransfer(sandbox, id, MANAGED_ACCOUNT, await bodyOf(c), needLinkedKey(c)));
    });
    routes.get(`${PATH}/:id`, (c) =>
      c.json(readTransfer(sandbox, requireCaller(sandbox, c).id, MANAGED_ACCOUNT, idOf(c))),
    );
  });
}
