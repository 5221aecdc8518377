/** What fails costs only what it would have brought: the steps behind it go on. Undefined then. */
export const attempt = async <Result>(step: string, work: () => Result | Promise<Result>): Promise<Result | undefined> => {
  try {
    return await work();
  } catch (error) {
    console.error(`${step} failed`, error);
    return undefined;
  }
};
