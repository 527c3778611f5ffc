import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Person, personByEmail } from '../../world/people/people.ts';
import { isNameFree, type Profile, profileOf } from '../../world/people/profiles.ts';
import { ensureWallets, wallets } from '../../world/people/wallets.ts';

const USERNAME = /^[a-z0-9_]{3,10}$/;
/** Longest picture, as the text of a data address. */
const LONGEST_AVATAR = 2_000_000;

/** She only ever had a wallet on Solana. */
const SOLANA_ONLY = 'lena';

/** Who has chosen which name. People who were here before have wallets, so money can be sent to their names. */
const chosenNames = defineState((sandbox) => {
  const names = new Map<string, Person>();
  for (const userName of ['maya', 'tomasz', 'ines', 'kofi', SOLANA_ONLY]) {
    const { person } = personByEmail(sandbox, `${userName}@nuvra.example`);
    for (const { id, chain } of ensureWallets(sandbox, person.id).wallets) {
      if (userName === SOLANA_ONLY && chain !== 'solana') wallets(sandbox).delete(id);
    }
    profileOf(sandbox, person).userName = userName;
    names.set(userName, person);
  }
  return names;
});

const plainName = (name: string) => name.trim().replace(/^@/, '').toLowerCase();

/** Whoever has chosen this name, in any letter case and with or without "@". */
export function personByName(sandbox: Sandbox, name: string): Person | undefined {
  return chosenNames(sandbox).get(plainName(name));
}

export function canTakeName(sandbox: Sandbox, name: string, person: Person): boolean {
  const holder = personByName(sandbox, name);
  return (
    USERNAME.test(plainName(name)) && isNameFree(sandbox, name, person) && (!holder || holder === person)
  );
}

const isText = (value: unknown) => typeof value === 'string';
const isNull = (value: unknown) => value === null;

/** What people may change of their own profile. Wallets, links and restrictions change elsewhere. */
const EDITABLE = new Map<string, (value: unknown) => boolean>([
  ['username', isText],
  ['avatar', (value) => isText(value) && String(value).length <= LONGEST_AVATAR],
  ['notificationsEnabled', (value) => typeof value === 'boolean'],
  ['notificationsToken', (value) => isNull(value) || isText(value)],
  ['polymarketProxyAddress', (value) => isNull(value) || /^0x[0-9a-f]{40}$/i.test(String(value))],
  ['polymarketWalletType', (value) => isNull(value) || value === 'safe' || value === 'deposit'],
]);

/** Saves all changes or none, and gives the fields as they are now. */
export function changeProfile(
  sandbox: Sandbox,
  person: Person,
  changes: Record<string, unknown>,
): Partial<Profile> {
  for (const [field, value] of Object.entries(changes)) {
    if (!EDITABLE.get(field)?.(value)) {
      throw new Refusal(400, 'INVALID_PROFILE', `${field} cannot be saved like this.`);
    }
  }
  const { username, ...updated }: Partial<Profile> = changes;
  const profile = profileOf(sandbox, person);
  if (typeof username === 'string') {
    if (!canTakeName(sandbox, username, person)) {
      throw new Refusal(409, 'USERNAME_TAKEN', 'This name cannot be taken.');
    }
    updated.userName = plainName(username);
    chosenNames(sandbox).delete(profile.userName);
    chosenNames(sandbox).set(updated.userName, person);
  }
  Object.assign(profile, updated);
  return updated;
}
