/** What an unlocked agent sees to on its own. Failures are dropped: the account trades without either. */
import { queryClient } from '@/core/query/queryClient';
import { createSharedRuns } from '@/core/session/sharedRuns';
import { getAgentExchangeClient } from '../agentSlot';
import { getHyperliquidAbstractionCapabilities } from '../approvals/accountStatus';
import { loadInfoClient } from '../loadClients';
import { noteSigner } from '../secure/signerGuard';
import { refreshHyperliquidScopes } from '../userState/refreshScopes';
import {
  isHip3Enabled,
  referralCheckedOwners,
  rememberHip3Enabled,
  unifiedCheckedOwners,
} from './agentSession';
import { useHyperliquidAgentStore } from './agentStore';

export async function setReferrer(owner: string): Promise<void> {
  referralCheckedOwners.add(owner.toLowerCase());
  await getAgentExchangeClient(owner)
    ?.setReferrer({ code: 'NUVRA' })
    .catch(() => undefined);
}

/** Tried once for each owner in a run of the app. */
async function checkReferral(user: string): Promise<void> {
  if (referralCheckedOwners.has(user)) return;
  referralCheckedOwners.add(user);
  const work = noteSigner();
  const { referredBy } = await work.settle((await loadInfoClient()).referral({ user }));
  if (!referredBy) await setReferrer(user);
}

async function checkAbstraction(user: string): Promise<void> {
  if (isHip3Enabled(user) && unifiedCheckedOwners.has(user)) return;
  const work = noteSigner();
  const info = await loadInfoClient();
  const modes = await work.settle(
    Promise.all([info.userAbstraction({ user }), info.userDexAbstraction({ user })]),
  );
  const { needsUnifiedMigration, ...capabilities } = getHyperliquidAbstractionCapabilities(...modes);
  const { updateCapabilities } = useHyperliquidAgentStore.getState();
  if (capabilities.hip3Enabled) rememberHip3Enabled(user);
  updateCapabilities(user, capabilities);

  if (needsUnifiedMigration) {
    const agent = getAgentExchangeClient(user);
    if (!agent) return;
    await work.settle(agent.agentSetAbstraction({ abstraction: 'u' }));
    updateCapabilities(user, { unifiedAccountEnabled: true });
    // What counts as the person's balance depends on the mode.
    void refreshHyperliquidScopes({ queryClient, user, scopes: ['userAbstraction', 'spot', 'perps'] });
  }
  unifiedCheckedOwners.add(user);
}

const share = createSharedRuns<void>(noteSigner);

/** Names the referrer of an account that has none, notes the account's modes and makes it a unified one. */
export function checkAccount(owner: string): void {
  const user = owner.toLowerCase();
  checkReferral(user).catch(() => undefined);
  share(user, () => checkAbstraction(user)).catch(() => undefined);
}
