/** Runs one step of several. If it fails, the error is logged, undefined is returned, and the next steps can go on. */
export const runOrLogError = async <Result>(step: string, work: () => Result | Promise<Result>): Promise<Result | undefined> => {
  try {
    return await work();
  } catch (error) {
    console.error(`${step} failed`, error);
    return undefined;
  }
};
