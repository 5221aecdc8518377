/** Returns one function that calls all functions in `ends`. Each of them ends something, such as a subscription. */
export const endAll = (ends: readonly (() => void)[]) => (): void => {
  for (const end of ends) end();
};
