import { formatUnits, parseUnits } from 'viem';
import type { CashOutStage } from '../../../src/core/predictions/cashOuts/cashOutRecords.ts';
import { PURCHASE_STATES } from '../../../src/core/predictions/purchases/purchaseRecords.ts';
import { notFound, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import { CHAIN_TOKENS, type ChainToken } from '../../world/chains/tokens.ts';
import { HABITS, steerHabits } from '../../world/money/habits.ts';
import { credit, holdingOf, predictionCash } from '../../world/money/holdings.ts';
import { MISPREPARATIONS, steering, steerMoney, stopSteering } from '../../world/money/steering.ts';
import { allPeople, personByEmail } from '../../world/people/people.ts';
import { COMBO_STAGES } from '../../world/venue/comboExecutions.ts';

/** Where a cash-out moves on by itself. The app's own list is in a file that Node cannot run. */
const CASH_OUT_WAITS: readonly CashOutStage[] = ['consolidating', 'converting', 'sent'];

/** "base:USDC" */
const tokenName = ({ chain, symbol }: ChainToken) => `${chain}:${symbol}`;

function baseUnits(amount: string, decimals: number): bigint {
  if ((amount.split('.')[1]?.length ?? 0) <= decimals) return parseUnits(amount, decimals);
  throw new Refusal(400, 'INVALID_REQUEST', `Amount can have at most ${decimals} decimals.`);
}

/** Levers that give people money, and that steer how it moves. */
export function moneyLevers(sandbox: Sandbox): void {
  const email = field.email('Person', { suggestions: () => allPeople(sandbox).map((one) => one.email) });

  addLever(sandbox, {
    path: '/cash',
    name: 'Pay in cash',
    about: "Adds dollars to a person's cash for predictions at once. An unknown address gets an account.",
    fields: { email, amount: field.amount('Dollars') },
    run(values) {
      const cash = predictionCash();
      const amount = baseUnits(values.amount, cash.decimals);
      const { person } = personByEmail(sandbox, values.email);
      credit(sandbox, person.id, cash, amount);
      const balance = formatUnits(holdingOf(sandbox, person.id, cash), cash.decimals);
      return { message: `${person.email} now has $${balance} on the venue.`, data: { balance } };
    },
  });

  addLever(sandbox, {
    path: '/tokens',
    name: 'Pay in a token',
    about: "Puts a coin or token into a person's own wallet on its chain.",
    fields: {
      email,
      token: field.text('Token', {
        options: () =>
          CHAIN_TOKENS.map((token) => ({
            value: tokenName(token),
            label: `${token.symbol} on ${token.chain}`,
            group: token.chain,
          })),
      }),
      amount: field.amount('Amount'),
    },
    run(values) {
      const token = CHAIN_TOKENS.find((known) => tokenName(known) === values.token);
      if (!token) throw notFound('This token');
      const { chain, asset, symbol, decimals } = token;
      const amount = baseUnits(values.amount, decimals);
      const { person } = personByEmail(sandbox, values.email);
      const address = accountsOf(sandbox, person.id)[chain === 'solana' ? 'solana' : 'evm'];
      mint(sandbox, chain, address, asset, amount);
      const balance = formatUnits(balanceOf(sandbox, chain, address, asset), decimals);
      return {
        message: `${person.email} now has ${balance} ${symbol} on ${chain}.`,
        data: { address, balance },
      };
    },
  });

  const state = (label: string) =>
    field.optional(
      field.nullable(
        field.text(label, {
          suggestions: () => [...new Set([...PURCHASE_STATES, ...CASH_OUT_WAITS, ...COMBO_STAGES])],
        }),
      ),
    );

  addLever(sandbox, {
    path: '/money',
    name: 'Steer money flows',
    about:
      'Makes purchases, cash-outs and combos slower, stuck or unlucky. What you leave empty stays as it is.',
    fields: {
      stuckIn: state('Stuck in'),
      endsIn: state('Ends in'),
      misprepares: field.optional(field.nullable(field.oneOf('Prepare for another', MISPREPARATIONS))),
      stageMs: field.optional(field.number('A stage takes (ms)', { example: '1500' })),
      preparationMs: field.optional(field.number('An offer lasts (ms)', { example: '60000' })),
    },
    run(values) {
      const given = Object.entries(values).filter(([, value]) => value !== undefined);
      steerMoney(sandbox, Object.fromEntries(given));
      return { message: 'Money flows are steered.', data: steering(sandbox) };
    },
  });

  addLever(sandbox, {
    path: '/money',
    method: 'DELETE',
    name: 'Let money flow as usual',
    about: 'Ends all steering; what was stuck goes on.',
    fields: {},
    run() {
      stopSteering(sandbox);
      return { message: 'Money flows as usual.' };
    },
  });

  addLever(sandbox, {
    path: '/habits',
    name: 'Fix the habits of services',
    about: 'Money then always meets this one: a fee, a rounding, a delay. Without one it meets none.',
    fields: { habit: field.optional(field.oneOf('Habit', HABITS)) },
    run({ habit }) {
      steerHabits(sandbox, habit ? [habit] : []);
      return { message: habit ? `From now on: ${habit}.` : 'Services charge and round nothing more.' };
    },
  });

  addLever(sandbox, {
    path: '/habits',
    method: 'DELETE',
    name: 'Leave habits to chance',
    about: 'Money meets them now and then, as on any ordinary day.',
    fields: {},
    run() {
      steerHabits(sandbox);
      return { message: 'Chance decides again.' };
    },
  });
}
