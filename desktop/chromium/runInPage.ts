import type { DevtoolsSession } from './devtoolsProtocolClient.ts';

/** Calls a function, given as source text, in the page, as if the player had just clicked there. */
export const runInPage = async <Answer = void>(
  page: DevtoolsSession,
  source: string,
  ...args: readonly unknown[]
): Promise<Answer> => {
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
    expression: `(${source})(...${JSON.stringify(args)})`,
    awaitPromise: true,
    returnByValue: true,
    userGesture: true,
  });
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  return result.value;
};
