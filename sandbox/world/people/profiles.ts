import { defineState, type Sandbox } from '../../sandbox.ts';
import { firstSteps } from './firstSteps.ts';
import type { Person } from './people.ts';
import { addressesOf } from './wallets.ts';

/** What the backend keeps and shows of a person. Services that learn more of them write it here. */
export interface Profile {
  id: string;
  /** Empty until the person has chosen one. */
  userName: string;
  avatar: string;
  solWallet: string | null;
  bnbWallet: string | null;
  isMPC: boolean;
  notificationsEnabled: boolean;
  [field: string]: unknown;
}

const profiles = defineState(() => new Map<string, Profile>());

/** The person's profile itself, not a copy; made when first asked for. */
export function profileOf(sandbox: Sandbox, person: Person): Profile {
  const known = profiles(sandbox);
  let profile = known.get(person.id);
  if (!profile) {
    profile = {
      id: person.id,
      userName: '',
      avatar: '',
      solWallet: null,
      bnbWallet: null,
      isMPC: true,
      notificationsEnabled: false,
      ...(!firstSteps(sandbox).areDue && settledFields(person)),
    };
    known.set(person.id, profile);
  }
  const addresses = addressesOf(sandbox, person.id);
  if (addresses) Object.assign(profile, { bnbWallet: addresses.evm, solWallet: addresses.solana });
  return profile;
}

function settledFields(person: Person) {
  const name =
    person.email
      .split('@')[0]
      ?.replace(/[^a-z0-9_]/g, '')
      .slice(0, 10) ?? '';
  return { userName: name, x: { id: `x-${person.id}`, name, username: name } };
}

/** True when nobody else has this name, in whatever letter case. */
export function isNameFree(sandbox: Sandbox, userName: string, person: Person): boolean {
  const wanted = userName.trim().toLowerCase();
  if (wanted === '') return false;
  return ![...profiles(sandbox).values()].some(
    (profile) => profile.id !== person.id && profile.userName.toLowerCase() === wanted,
  );
}
