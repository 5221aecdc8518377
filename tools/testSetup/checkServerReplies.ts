/**
 * Runs with each test file of the test project `unit`. Checks the local game server's answer to each request that changes
 * something, just as the game does. An answer that fails this check would make the game repeat its request without end.
 */
type Send = typeof fetch;

// Test files share their globals, so an earlier file might already have replaced `fetch`.
const send: Send = Reflect.get(globalThis.fetch, 'unchecked') ?? globalThis.fetch;

const sendAndCheck: Send = async (input, init) => {
  const response = await send(input, init);
  const path = URL.canParse(String(input)) ? new URL(String(input)).pathname : '';
  // Only requests that change something have a request id. To save time, the checks are loaded only for these requests.
  const isChange = path.startsWith('/v1/') && new Headers(init?.headers).has('x-request-id') && init?.method === 'POST';
  if (isChange && response.ok) {
    const { V1_QUERIES } = await import('../../main/serverLink/serverCalls.ts');
    const { validateMutationResponse } = await import('../../main/serverLink/replyChecks.ts');
    const isQuestion = Object.values<string>(V1_QUERIES).includes(path);
    const reply = (await response.clone().json()) as { readonly data: unknown };
    if (!isQuestion) validateMutationResponse(path, reply.data);
  }
  return response;
};

globalThis.fetch = Object.assign(sendAndCheck, { unchecked: send });
