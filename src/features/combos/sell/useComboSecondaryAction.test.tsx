import { renderAppHook } from '@test/renderAppHook';
import { act } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { type ComboPickInput, createComboDraftPick } from '../draft/comboPick';
import {
  type ComboSecondaryInput,
  getComboSecondaryActionModel,
  useComboSecondaryAction,
} from './useComboSecondaryAction';

const pickOf = (conditionId: string, comboPositionId = `${conditionId}-yes`): ComboPickInput => ({
  conditionId,
  normalOrderTokenId: 'token',
  comboPositionId,
  side: 'YES',
  catalogRevision: 'r1',
  display: { marketTitle: 'Will it rain?', outcomeLabel: 'Yes' },
  sourceSurface: 'detail',
});

const three = ['a', 'b', 'c'].map((id) => createComboDraftPick(pickOf(id)));

test.each<[Partial<ComboSecondaryInput>, string]>([
  [{ isAuthenticated: false, pendingExecutionId: 'e1', pick: pickOf('a') }, 'sign-in'],
  [{ accountReady: false, pendingExecutionId: 'e1' }, 'setup'],
  [{ pendingExecutionId: 'e1', pick: pickOf('a') }, 'pending'],
  [{ pick: pickOf(' A ', 'A-YES') }, 'added'],
  [{ pick: pickOf('A', 'a-no'), maxLegCount: 3 }, 'replace'],
  [{ maxLegCount: 3 }, 'full'],
  [{ maxLegCount: 4 }, 'add'],
  [{}, 'add'],
])('with %j the action is "%s"', (changes, state) => {
  const input = {
    pick: pickOf('d'),
    picks: three,
    isAuthenticated: true,
    maxLegCount: null,
    pendingExecutionId: null,
    ...changes,
  };
  expect(getComboSecondaryActionModel(input).state).toBe(state);
});

test('somebody else’s draft does not count, and gives way to the own one', async () => {
  const steps = jest.spyOn(tracking, 'trackFlowStep');
  const calls = {
    onRequireSignIn: jest.fn(),
    onRequireSetup: jest.fn(),
    onViewTicket: jest.fn(),
    onAdded: jest.fn(),
  };
  const options = (scope: string | null, id = 'a') => ({
    pick: pickOf(id),
    isAuthenticated: true,
    scope,
    ...calls,
  });
  const { result, rerender } = await renderAppHook(useComboSecondaryAction, { initialProps: options(null) });
  const { actions } = useComboBuilderStore.getState();
  act(() => actions.activateScope('user:other'));
  act(() => void actions.addPicks([pickOf('a'), pickOf('b')]));
  act(() => void result.current.onPress());
  expect([result.current.state, calls.onRequireSetup.mock.calls.length]).toEqual(['setup', 1]);

  for (const id of ['a', 'b']) {
    rerender(options('user:own', id));
    expect(result.current.state).toBe('add');
    act(() => void result.current.onPress());
  }
  const { scope, picks } = useComboBuilderStore.getState();
  expect([scope, picks.map(({ conditionId }) => conditionId)]).toEqual(['user:own', ['a', 'b']]);
  expect(calls.onAdded).toHaveBeenCalledTimes(2);
  expect(steps.mock.calls.filter(([, , facts]) => facts?.reached_minimum)).toMatchObject([
    ['prediction_combo', 'pick_added', { pick_count: 2 }],
  ]);

  act(() => void result.current.onPress());
  expect(calls.onViewTicket).toHaveBeenCalledTimes(1);
});
