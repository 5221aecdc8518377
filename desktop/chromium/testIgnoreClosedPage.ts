/** Awaits a call that closes the page. If Playwright loses the page before the call is confirmed, the error is ignored. */
export const ignoreClosedPage = (call: Promise<unknown>): Promise<unknown> =>
  call.catch((error: unknown) => {
    if (!String(error).includes('has been closed')) throw error;
  });
