/** For a word that ends the page: the driver may be cut off before it hears that it was done. What the test sees next proves it. */
export const lastWord = (said: Promise<unknown>): Promise<unknown> =>
  said.catch((error: unknown) => {
    if (!String(error).includes('has been closed')) throw error;
  });
