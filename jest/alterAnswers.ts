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
    if (/\/sign(-\w+)*$/.test(new URL(address).pathname)) signatures += 1;
    const response = await send(input, init);
    if (!path.test(address) || !response.ok) return response;
    const { status } = response;
    return Response.json(change(await response.json()), { status });
  };
  return { signatures: () => signatures };
}
