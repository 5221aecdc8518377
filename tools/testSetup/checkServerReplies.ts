/**
 * Runs with every test file: whatever the local game server answers to a change must pass the contract of the
 * game, which would otherwise ask again without end.
 */
type Send = typeof fetch;

// Test files share their globals: the one before has put its check there already.
const send: Send = Reflect.get(globalThis.fetch, 'unchecked') ?? globalThis.fetch;

const sendAndCheck: Send = async (input, init) => {
  const response = await send(input, init);
  const path = URL.canParse(String(input)) ? new URL(String(input)).pathname : '';
  // Only changes have a request id, and the contracts are loaded for nobody else.
  const isChange = path.startsWith('/v1/') && new Headers(init?.headers).has('x-request-id') && init?.method === 'POST';
  if (isChange && response.ok) {
    const { V1_QUERIES } = await import('../../main/serverLink/serverCalls.ts');
    const { validateMutationResponse } = await import('../../main/serverLink/replyContracts.ts');
    const isQuestion = Object.values<string>(V1_QUERIES).includes(path);
    const reply = (await response.clone().json()) as { readonly data: unknown };
    if (!isQuestion) validateMutationResponse(path, reply.data);
  }
  return response;
};

globalThis.fetch = Object.assign(sendAndCheck, { unchecked: send });
