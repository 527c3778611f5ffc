import type { SandboxOptions } from '@sandbox/sandbox.ts';
import { sharedNodes } from '@sandbox/services/nodes/sharedNodes.ts';
import {
  type FundedPerson,
  fundedPerson,
  lastCodeFor,
  oldSafePerson,
  readyPerson,
} from '@sandbox/testing/readyPerson.ts';
import { firstSteps } from '@sandbox/world/people/firstSteps.ts';
import { useAuthStore } from '@/core/auth/authStore';
import { loadProfile } from '@/core/auth/profile';
import { queryClient } from '@/core/query';
import { restore, signInWithOtp, signOut } from '@/core/session';
import { requestOTP } from '@/core/session/authService';
import { removeAfterLogout } from '@/core/signOut';
import { usePurchaseStore } from '@/core/trading/purchases/purchaseStore';
import { initializeMPCCrypto } from '@/core/wallet/initializeMPCCrypto';
import { syncManagedWallets } from '@/core/wallet/syncManagedWallets';
import { asyncStorage } from '@/platform/asyncStorage';
import { fastStore } from '@/platform/storage';
import { allowConsole } from './console';
import { type ConnectedSandbox, connectLiveSandbox, connectSandbox } from './sandbox';

export interface TestAppOptions extends SandboxOptions {
  /** Who is there at the start. Default: ada@example.com. */
  user?: `${string}@${string}` | 'guest' | 'signed-out';
  /** False: people have wallets and money, but have not set up their venue account. */
  ready?: boolean;
  /** True: people have left $55 and two positions in a Safe of earlier days. */
  oldSafe?: boolean;
  /** True: the app greets whoever signs in with its first steps. */
  firstSteps?: boolean;
  /** Real sockets, and a sandbox whose time passes by itself. Without it, sockets never open. */
  sockets?: boolean;
}

export interface TestApp {
  sandbox: ConnectedSandbox;
  /** Whoever signed in last. Throws when nobody has. */
  readonly person: FundedPerson;
  /** Signs in with a one-time code; settles when profile and wallets are loaded. */
  signIn(email?: string): Promise<FundedPerson>;
  signOut(): Promise<void>;
}

let running: TestApp | undefined;
const unmounts: (() => unknown)[] = [];

/** The app without its screens: a fresh sandbox and a signed-in person. All of it is gone after the test. */
export async function startTestApp(options: TestAppOptions = {}): Promise<TestApp> {
  if (running) throw new Error('This test has started its app already: give the options to the first call');
  const { user = 'ada@example.com', ready = true, oldSafe = false, sockets = false, ...others } = options;
  const { firstSteps: areDue = false, ...sandboxOptions } = others;
  const sandbox = sockets ? await connectLiveSandbox(sandboxOptions) : connectSandbox(sandboxOptions);
  firstSteps(sandbox).areDue = areDue;
  sharedNodes(sandbox).areInUse = true;
  let person: FundedPerson | undefined;
  const app: TestApp = {
    sandbox,
    get person() {
      if (!person) throw new Error('Nobody has signed in');
      return person;
    },
    async signIn(email = 'ada@example.com') {
      if (oldSafe) oldSafePerson(sandbox, email);
      person = (ready ? readyPerson : fundedPerson)(sandbox, email);
      await requestOTP(email);
      const { subject } = await signInWithOtp(email, lastCodeFor(sandbox, email) ?? '');
      await Promise.all([loadProfile(subject), syncManagedWallets(email)]);
      return person;
    },
    signOut: () => signOut(),
  };
  running = app;
  initializeMPCCrypto();
  await restore();
  if (user === 'guest') useAuthStore.getState().enterGuestMode();
  else if (user !== 'signed-out') await app.signIn(user);
  return app;
}

/** For renderers: the app that this test has started, or a new one. `unmount` runs before it ends. */
export function joinTestApp(options: TestAppOptions, unmount: () => unknown): TestApp | Promise<TestApp> {
  unmounts.push(unmount);
  // The whole app runs: answers and timers change it at moments that no test could wrap.
  allowConsole(/not wrapped in act/);
  return running && Object.keys(options).length === 0 ? running : startTestApp(options);
}

afterEach(endTestApp);

/** Ends the app of this test, which can then start another one. */
export async function endTestApp(): Promise<void> {
  for (const unmount of unmounts.splice(0)) await unmount();
  if (!running) return;
  const { sandbox } = running;
  running = undefined;
  const evmAddress = useAuthStore.getState().user?.bnbWallet ?? null;
  jest.useRealTimers();
  sandbox.faults.clear();
  try {
    await signOut();
    await removeAfterLogout(evmAddress);
    queryClient.clear();
    // It outlives sign-out on purpose.
    usePurchaseStore.setState({ attempts: {}, phases: {}, orderOwners: {} });
    for (const key of fastStore.keys()) fastStore.remove(key);
    await asyncStorage.multiRemove(await asyncStorage.getAllKeys());
  } finally {
    await sandbox.disconnect();
  }
}
