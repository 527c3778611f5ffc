import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState, signOut } from '@/core/session';
import { sandbox } from '../outside';
import { signIn } from '../phone';
import { forgetAnswers, giveAnswers, traffic } from './answers';
import { fillLife, startGames } from './busyWorld';
import { type Device, type Look, look, mount, readDevice, restart, startAnew } from './drawing';
import type { Alteration } from './fields';
import { PAGES, type Page, PLAINEST } from './pages';

export type Who = 'signed in' | 'guest';

/** Somebody in front of the app, with a device on which no screen has left anything yet. */
export interface Visitor {
  who: Who;
  /** The answers that every screen gets. */
  everywhere: ReadonlySet<string>;
  /** Opens a page after a fresh start, with these faults in the answers. */
  draw(page: Page, faults?: readonly Alteration[]): Promise<Look>;
  /** Opens it with what the app has left on the device, and with sound answers. */
  drawAgain(page: Page): Promise<Look>;
}

let person: FundedPerson | undefined;

async function arrive(who: Who): Promise<Device> {
  giveAnswers();
  forgetAnswers();
  if (!person) {
    person = await signIn();
    await fillLife(person);
    startGames();
  } else if (who === 'signed in') await signIn();
  if (who === 'guest') {
    await signOut();
    useAuthStore.getState().enterGuestMode();
  }
  return readDevice();
}

export async function createVisitor(who: Who): Promise<Visitor> {
  let device = await arrive(who);
  const owner = person as FundedPerson;
  const { fills } = venueAccountOf(sandbox, owner.id);
  const past = [...fills];
  const open = async (page: Page) => {
    // A page may have given them something to show.
    fills.splice(0, fills.length, ...past);
    const opening = await page.open(owner);
    traffic.address = opening.address;
    await mount(opening);
    return look();
  };
  const everywhere = new Set<string>();
  const visitor: Visitor = {
    who,
    everywhere,
    async draw(page, faults) {
      // A wrong answer may have signed them out.
      const isSignedIn = getSessionState().status === 'signed_in';
      if (isSignedIn !== (who === 'signed in')) device = await arrive(who);
      await startAnew(device);
      giveAnswers(faults);
      return open(page);
    },
    async drawAgain(page) {
      giveAnswers();
      await restart(await readDevice());
      return open(page);
    },
  };
  const plainest = PAGES.find(({ name }) => name === PLAINEST) as Page;
  await visitor.draw(plainest);
  await visitor.draw(plainest);
  for (const name of traffic.heard.keys()) everywhere.add(name);
  return visitor;
}
