/*
 * Delivers digests and serves the routes around them: preferences, read briefs, watches and the
 * deliveries themselves. A lever calls deliverDigest, which stores a snapshot of the items with
 * the local date and time zone of that moment. Later price or preference changes therefore leave a
 * delivered digest as it was. Preferences and watches live in digestPreferences.ts, and the routes
 * change them through the object that digestOf returns.
 */
import { socialPaths } from '../../../src/core/backendPaths.ts';
import { bodyOf, digest as hash, idOf, notFound, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { findBrief } from '../../world/news/dailyBriefs.ts';
import { type Person, personByEmail, requireCaller } from '../../world/people/people.ts';
import { type DigestItem, digestItems } from './digestItems.ts';
import { changeDigest, digestOf, isTimeZone, preferencesOf, readWatches } from './digestPreferences.ts';
import { socialRoutes } from './socialRoutes.ts';

interface Delivery {
  id: string;
  personId: string;
  status: 'sent';
  openedAt: string | null;
  items: DigestItem[];
  partial: boolean;
  localDate: string;
  timeZone: string;
}

/**
 * Keeps insertion order, on which settingsOf relies when it takes the last match as the newest
 * digest.
 */
const deliveries = defineState(() => new Map<string, Delivery>());

/** Sends somebody their digest at once. */
export function deliverDigest(sandbox: Sandbox, person: Person): Delivery {
  const { timeZone } = digestOf(sandbox, person.id);
  // Deliveries are not deleted, so the map's size differs for each one and keeps the hashed ids
  // apart even for the same person. The en-CA format writes the local date as year-month-day.
  const delivery: Delivery = {
    id: hash('digest', person.id, deliveries(sandbox).size).slice(0, 24),
    personId: person.id,
    status: 'sent',
    openedAt: null,
    ...digestItems(sandbox, person),
    localDate: new Intl.DateTimeFormat('en-CA', { timeZone }).format(sandbox.now()),
    timeZone,
  };
  deliveries(sandbox).set(delivery.id, delivery);
  return delivery;
}

/** What settings show: the person's choices, and their newest digest. */
const settingsOf = (sandbox: Sandbox, person: Person) => ({
  ...preferencesOf(sandbox, person),
  latestDeliveryId:
    [...deliveries(sandbox).values()].findLast(({ personId }) => personId === person.id)?.id ?? null,
});

/** The morning digest: preferences, what it watches, and what was delivered. */
export function morningDigest(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/digests',
    name: 'Send a morning digest',
    about: 'Delivers it at once, whatever time the person has chosen.',
    fields: { email: field.email('Person') },
    run({ email }) {
      const { id } = deliverDigest(sandbox, personByEmail(sandbox, email).person);
      return { message: `Sent. It opens at /social/digest/${id}.`, data: { id } };
    },
  });

  socialRoutes(sandbox, (routes) => {
    const preferencesPath = `/v1${socialPaths.digestPreferences}`;
    routes.get(preferencesPath, (c) => {
      const person = requireCaller(sandbox, c);
      // A missing or empty zone is replaced by "?", which is no zone name, so it ends in the same
      // refusal as an unknown one.
      if (!isTimeZone(c.req.query('timeZone') || '?'))
        throw new Refusal(400, 'INVALID_REQUEST', 'timeZone is required.');
      return c.json({ success: true, data: settingsOf(sandbox, person) });
    });
    routes.patch(preferencesPath, async (c) => {
      const person = requireCaller(sandbox, c);
      // Throws before it changes anything, so the settings in the answer are those just saved.
      changeDigest(sandbox, person, await bodyOf(c));
      return c.json({ success: true, data: settingsOf(sandbox, person) });
    });

    routes.post(`/v1${socialPaths.digestValueSignals}`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { kind, reference } = await bodyOf(c);
      // Any other kind leaves brief undefined and gets the same answer as an unknown brief.
      const brief = kind === 'daily_brief_read' ? findBrief(sandbox, String(reference)) : undefined;
      if (!brief) throw notFound('What was read');
      // Reading one brief is what makes a person eligible to turn the digest on. The set takes the
      // brief's own slug, so reporting it twice changes nothing.
      digestOf(sandbox, person.id).readBriefs.add(brief.slug);
      return c.json({ success: true });
    });

    routes.put(`/v1${socialPaths.digestWatches}`, async (c) => {
      const person = requireCaller(sandbox, c);
      // Replaces the whole list. If readWatches refuses the body, the earlier watches stay.
      digestOf(sandbox, person.id).watches = readWatches(await bodyOf(c));
      return c.json({ success: true });
    });

    const ownDelivery = (person: Person, id: string) => {
      const delivery = deliveries(sandbox).get(id.toLowerCase());
      // An unknown id and somebody else's digest give the same answer, so the reply does not
      // reveal that the other one exists.
      if (delivery?.personId !== person.id) throw notFound('This digest');
      return delivery;
    };
    const deliveryPath = `/v1${socialPaths.digestDelivery('')}:id`;
    routes.get(deliveryPath, (c) => {
      // Takes the owner's id out of the answer; the rest of the delivery goes out as stored.
      const { personId: _, ...delivery } = ownDelivery(requireCaller(sandbox, c), idOf(c));
      return c.json({ success: true, data: { delivery } });
    });
    routes.post(`${deliveryPath}/opened`, (c) => {
      const delivery = ownDelivery(requireCaller(sandbox, c), idOf(c));
      // The first opening stands; further calls succeed without moving the time.
      delivery.openedAt ??= new Date(sandbox.now()).toISOString();
      return c.json({ success: true });
    });
  });
}
