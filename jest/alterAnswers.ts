import { keychain } from '@/platform/keychain';
import { findUnnoticed } from './alterFields';

/** Whether the wallet service is asked to sign. */
const isSigning = (address: string) => /\/sign(-\w+)*$/.test(new URL(address).pathname);

/**
 * For tests of what is signed: from now on the answers from such addresses come as `change` makes them. `signatures` counts
 * what the wallets have been asked to sign since.
 */
export function alterAnswers(
  path: RegExp,
  // biome-ignore lint/suspicious/noExplicitAny: the answer of any service.
  change: (answer: any) => unknown,
): { signatures(): number } {
  const send = globalThis.fetch;
  let signatures = 0;
  globalThis.fetch = async (input, init) => {
    const address = input instanceof Request ? input.url : String(input);
    if (isSigning(address)) signatures += 1;
    const response = await send(input, init);
    if (!path.test(address) || !response.ok) return response;
    const { status } = response;
    return Response.json(change(await response.json()), { status });
  };
  return { signatures: () => signatures };
}

/** A key that was asked to sign did so in vain. */
const NOT_SIGNED = 'cancelled by the test';

/**
 * Names what can be altered in the answers from such addresses without anything being refused: one field, or two that
 * belong together. `run` is what a person does, up to the signature. The keys are asked in vain, so that it can be done over
 * and over. `fit` puts right what depends on the fields, such as a hash over them.
 */
export async function findSignedAlterations(
  path: RegExp,
  run: () => Promise<unknown>,
  // biome-ignore lint/suspicious/noExplicitAny: the answer of any service.
  mend: (answer: any) => unknown = (answer) => answer,
): Promise<string[]> {
  const send = globalThis.fetch;
  let asked = false;
  const unlock = jest.spyOn(keychain, 'get').mockImplementation(async () => {
    asked = true;
    throw new Error(NOT_SIGNED);
  });
  let honest: unknown;
  async function isSigned(change: (answer: unknown) => unknown) {
    asked = false;
    globalThis.fetch = async (input, init) => {
      const address = input instanceof Request ? input.url : String(input);
      if (isSigning(address)) {
        asked = true;
        return Response.json({ error: NOT_SIGNED }, { status: 400 });
      }
      const response = await send(input, init);
      if (!path.test(address) || !response.ok) return response;
      const answer = await response.json();
      honest ??= answer;
      return Response.json(mend(change(answer)), { status: response.status });
    };
    await run();
    return asked;
  }
  try {
    await isSigned((answer) => answer);
    return await findUnnoticed(honest, isSigned);
  } finally {
    globalThis.fetch = send;
    unlock.mockRestore();
  }
}
