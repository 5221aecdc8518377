/** Returns one function that calls all of `ends`, such as those that end a subscription. */
export const endAll = (ends: readonly (() => void)[]) => (): void => {
  for (const end of ends) end();
};
