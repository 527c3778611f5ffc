import { startSandbox } from '@sandbox/server.ts';
import { mint } from '@sandbox/world/chains/ledger.ts';
import { allowConsole } from '@test/console';
import type { ConnectedSandbox } from '../../../../jest/sandbox';
import { solanaService } from './SolanaService';

type Mishap = 'answer lost' | 'never arrives' | 'done and refused';

/** For tests: a running sandbox, where the app's requests and the Solana chain's sockets both end. */
export async function connectChain() {
  let ahead = 0;
  const { sandbox, origin, stop } = await startSandbox(0, { now: () => Date.now() + ahead });
  const realFetch = globalThis.fetch;
  const mishaps = new Map<string, Mishap>();
  const asked: string[] = [];
  globalThis.fetch = async (input, init) => {
    const method = /"method":"(\w+)"/.exec(String(init?.body))?.[1] ?? '';
    asked.push(method);
    const mishap = mishaps.get(method);
    if (mishap === 'never arrives') throw new TypeError('Network request failed');
    const answer = await sandbox.fetch(new Request(input, init));
    if (mishap === 'answer lost') throw new TypeError('Network request failed');
    if (mishap === 'done and refused') {
      const { id } = JSON.parse(String(init?.body));
      const error = { code: -32002, message: 'Transaction simulation failed: Insufficient funds for fee' };
      return Response.json({ jsonrpc: '2.0', id, error });
    }
    return answer;
  };
  // The library tells of every lost socket, and losing them is part of the tests.
  allowConsole(/^ws error|^Received JSON-RPC error calling|signatureUnsubscribe/);
  solanaService.setRpcEndpoints([`${origin}/rpc/solana`]);
  return {
    sandbox: sandbox as ConnectedSandbox,
    endpoint: `${origin}/rpc/solana`,
    /** JSON-RPC methods asked so far, in their order. */
    asked,
    /** From now on this happens to every question of the method. */
    strike: (method: string, mishap: Mishap) => mishaps.set(method, mishap),
    recover: () => mishaps.clear(),
    skipTime: (milliseconds: number) => {
      ahead += milliseconds;
    },
    give: (owner: string, amount: bigint, asset = 'native') => mint(sandbox, 'solana', owner, asset, amount),
    async disconnect() {
      globalThis.fetch = realFetch;
      await stop();
    },
  };
}
