/** Returns one function that calls all functions in `ends`. Each of them ends something, such as a subscription. */
export const combineCleanups = (ends: readonly (() => void)[]) => (): void => {
  for (const end of ends) end();
};
