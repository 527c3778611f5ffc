/*
 * Registers the controls by which a developer or a test arranges the simulated exchange: accounts,
 * outcomes, refusals and outages. Each lever checks its input, changes the shared sandbox state
 * through the world modules and answers with a message. Levers for accounts run through one helper
 * that finds the address and reports the result, and levers for outcomes first look up their
 * market. Since the state lives in the sandbox, a change shows in what the exchange's other
 * services answer afterwards.
 */
import { Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountOfPerson, isValidAgent } from '../../world/hyperliquid/accounts.ts';
import { units } from '../../world/hyperliquid/amounts.ts';
import { arrangeAccount, emptyAccount, expireAgents, viewAccount } from '../../world/hyperliquid/arrange.ts';
import { haltOutcome } from '../../world/hyperliquid/halts.ts';
import { outcomeOptions } from '../../world/hyperliquid/markets.ts';
import { giveOutcomeTrades } from '../../world/hyperliquid/outcomeTrades.ts';
import { settlementOf, settleOutcome } from '../../world/hyperliquid/settlements.ts';
import { refuse, stopRefusing } from '../../world/hyperliquid/traffic.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { findMarket } from '../../world/markets/world.ts';
import { allPeople, personByEmail } from '../../world/people/people.ts';

export function exchangeLevers(sandbox: Sandbox): void {
  // Shared by every lever that concerns a person. The suggestions are a function, so people who
  // sign up after registration can be offered too.
  const email = field.email('Person', { suggestions: () => allPeople(sandbox).map((one) => one.email) });
  /** Changes a person's account, and answers with how it stands then. */
  function change(person: string, how: (address: string) => void) {
    // Levers take an e-mail address while the exchange knows only addresses, so this goes from
    // e-mail to person to account.
    const { address } = accountOfPerson(sandbox, personByEmail(sandbox, person).person.id);
    how(address);
    const data = viewAccount(sandbox, address);
    // The message counts only agents that are valid at this moment, while the data holds the whole
    // list. After keys expire at once, the count can be 0 with agents still listed.
    const valid = data.agents.filter((agent) => isValidAgent(sandbox, agent)).length;
    return {
      message: `${person} has $${data.spot} in spot, $${data.perps} in perps, valid agents: ${valid}.`,
      data,
    };
  }

  addLever(sandbox, {
    path: '/hyperliquid/account',
    name: 'Set Hyperliquid balances',
    about: "Sets a person's USDC on the exchange. What you leave empty stays as it is.",
    fields: {
      email,
      spot: field.optional(field.amount('Spot')),
      perps: field.optional(field.amount('Perps')),
    },
    // Taking the e-mail out leaves just spot and perps, which is what arrangeAccount gets. A field
    // left empty must not be turned into 0 on the way, or it would wipe that balance.
    run: ({ email, ...balances }) => change(email, (address) => arrangeAccount(sandbox, address, balances)),
  });

  const outcome = field.text('Outcome', { options: () => outcomeOptions(sandbox) });
  // Turns the number from the form into a market: "303" is looked up as "hip4-303". An unknown
  // number ends the lever with a 404 before anything has changed.
  const needOutcome = (id: string): WorldMarket => {
    const market = findMarket(sandbox, `hip4-${id}`);
    if (!market) throw new Refusal(404, 'NOT_FOUND', `There is no outcome ${id}.`);
    return market;
  };

  addLever(sandbox, {
    path: '/hyperliquid/outcome-trades',
    name: 'Give outcome trades',
    about:
      'Gives a person 20 shares of YES with a fill, and in an open outcome an order to sell and a cancelled one.',
    fields: { email, outcome },
    run: ({ email, outcome }) =>
      change(email, (address) => {
        // The lookup runs inside the change, after the person's account has been found but before
        // any trade is given.
        giveOutcomeTrades(sandbox, address, { outcomeId: needOutcome(outcome).outcomeId });
      }),
  });

  addLever(sandbox, {
    path: '/hyperliquid/settle',
    name: 'Settle an outcome',
    about: 'Decides an outcome now. YES gets this part of each dollar, NO the rest.',
    fields: { outcome, toYes: field.oneOf('To YES', ['0', '0.5', '1']) },
    run({ outcome, toYes }) {
      const market = needOutcome(outcome);
      // A settlement is final: a second attempt gets a 409 instead of altering a payout that
      // accounts may already reflect.
      if (settlementOf(sandbox, market))
        throw new Refusal(409, 'SETTLED', 'This outcome is already settled.');
      // The text is converted to the exchange's fixed-point amount. "1" pays YES in full, "0" pays
      // NO in full, and "0.5" makes settledOutcome report a shared payout.
      settleOutcome(sandbox, market, units(toYes));
      return { message: `"${market.question}" pays YES $${toYes}.` };
    },
  });

  addLever(sandbox, {
    path: '/hyperliquid/halt',
    name: 'Halt an outcome',
    about: 'The exchange refuses every order for an outcome, or takes them again. Its book still shows.',
    fields: { outcome, trading: field.oneOf('Trading', ['halted', 'open']) },
    // One lever works both ways: "halted" passes true and "open" passes false, which lifts an
    // earlier halt.
    run({ outcome, trading }) {
      const market = needOutcome(outcome);
      haltOutcome(sandbox, market, trading === 'halted');
      return { message: `Trading in "${market.question}" is ${trading}.` };
    },
  });

  addLever(sandbox, {
    path: '/hyperliquid/empty',
    name: 'Empty a Hyperliquid account',
    about: 'Takes everything away. Like a new account, it must deposit before it can do anything.',
    fields: { email },
    run: ({ email }) => change(email, (address) => emptyAccount(sandbox, address)),
  });

  addLever(sandbox, {
    path: '/hyperliquid/expire-agents',
    name: 'Expire trading keys',
    about: "Lets a person's agents on Hyperliquid run out, now or after a while.",
    fields: { email, inMs: field.optional(field.number('After (ms)', { example: '0' })) },
    // A delay left empty arrives as undefined and is handed on as such; expireAgents decides what
    // that means.
    run: ({ email, inMs }) => change(email, (address) => expireAgents(sandbox, address, inMs)),
  });

  addLever(sandbox, {
    path: '/hyperliquid/refusals',
    name: 'Make Hyperliquid refuse',
    about: 'The exchange refuses every subscription, info request or action of one type from now on.',
    fields: {
      kind: field.oneOf('Kind', ['subscription', 'info', 'action']),
      type: field.text('Type', { example: 'allDexsClearinghouseState' }),
      reason: field.optional(field.text('Reason given for an action', { example: 'Not available.' })),
    },
    // The type is free text and isn't checked against the known ones, so a misspelled type is
    // accepted and simply matches no request.
    run({ kind, type, reason }) {
      refuse(sandbox, kind, type, reason);
      return { message: `The exchange refuses "${type}".` };
    },
  });

  // Shares its path with the lever above and differs by method. It takes no type, so single
  // refusals can't be lifted one at a time.
  addLever(sandbox, {
    path: '/hyperliquid/refusals',
    method: 'DELETE',
    name: 'Let Hyperliquid answer',
    about: 'Takes back every refusal.',
    fields: {},
    run() {
      stopRefusing(sandbox);
      return { message: 'The exchange answers as usual.' };
    },
  });

  addLever(sandbox, {
    path: '/hyperliquid/outage',
    name: 'Take Hyperliquid off the network',
    about: 'Cuts the sockets and keeps the exchange unreachable, until you let requests through.',
    fields: {},
    // Both steps are needed: the fault turns away new requests under this path, while sockets that
    // are already open would go on delivering if they weren't cut. The endless count keeps the
    // fault from being used up by clients that retry.
    run() {
      sandbox.faults.add({ kind: 'unreachable', path: '/hyperliquid', times: Number.POSITIVE_INFINITY });
      sandbox.cutSockets();
      return { message: 'The exchange is unreachable.' };
    },
  });
}
