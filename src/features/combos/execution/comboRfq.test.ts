import { renderAppHook } from '@test/renderAppHook';
import { act } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import { startComboReview } from './combo.fixture';
import {
  cancelComboExecution,
  comboExecutionQueryKey,
  createComboKey,
  submitComboSignature,
} from './comboRfq';
import { useCancelComboExecution, useCreateComboRfq, useSubmitComboSignature } from './useComboExecution';

test('keys are fresh for each call, and executions are kept for each account', () => {
  const keys = Array.from({ length: 50 }, createComboKey);
  expect(new Set(keys).size).toBe(50);
  for (const key of keys) expect(key).toMatch(/^combo-[0-9a-z]{8,}-[0-9a-z]{1,9}$/);
  expect(comboExecutionQueryKey('x')).toEqual(['prediction-combos', 'execution', 'managed', 'x']);
  expect(comboExecutionQueryKey('x', 'l')).toEqual(['prediction-combos', 'execution', 'l', 'x']);
});

test('nothing is sent for a linked account without a key', async () => {
  const fetched = jest.spyOn(globalThis, 'fetch');
  const missing = 'Missing Combo idempotency key';
  await expect(submitComboSignature('x', { signature: '0x' }, undefined, 'l')).rejects.toThrow(missing);
  await expect(cancelComboExecution('x', '', 'l')).rejects.toThrow(missing);
  expect(fetched).not.toHaveBeenCalled();
  fetched.mockRestore();
});

test('the mutations keep what a write has answered, and need an execution', async () => {
  const { draft, app, sandbox, paths } = await startComboReview();
  const { user } = useAuthStore.getState();
  const { result, rerender } = await renderAppHook(
    ({ id }: { id: string | null }) => ({
      create: useCreateComboRfq(),
      submit: useSubmitComboSignature(id),
      cancel: useCancelComboExecution(id),
    }),
    { initialProps: { id: null as string | null } },
  );
  const none = 'Missing Combo execution ID';
  const signed = { signature: '0x', idempotencyKey: createComboKey() };
  await act(() => expect(result.current.submit.mutateAsync(signed)).rejects.toThrow(none));
  await act(() => expect(result.current.cancel.mutateAsync(createComboKey())).rejects.toThrow(none));

  const request = {
    idempotencyKey: createComboKey(),
    legPositionIds: draft().picks.map(({ comboPositionId }) => comboPositionId),
    direction: 'BUY' as const,
    side: 'YES' as const,
    requestedSize: { unit: 'notional' as const, valueE6: '5000000' },
    signerAddress: user?.bnbWallet ?? '',
    makerAddress: app.person.venue,
    signatureType: 3,
  };
  const { executionId } = await act(() => result.current.create.mutateAsync(request));
  rerender({ id: executionId });
  const body = { executionId, status: 'signature_received' };
  sandbox.faults.add({ kind: 'error', path: paths.signature, status: 200, body });
  await act(() => result.current.submit.mutateAsync(signed));
  expect(queryClient.getQueryData(comboExecutionQueryKey(executionId))).toMatchObject(body);
  await expect(act(() => result.current.cancel.mutateAsync(createComboKey()))).resolves.toEqual({
    success: true,
  });
});
