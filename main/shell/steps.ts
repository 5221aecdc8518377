/** The start and the end of the program are lists of steps, so that their order can be read in one place. */
import { errorText } from '../errorText.ts';

export interface Step {
  readonly name: string;
  /** The answer 'stop' ends the list. */
  readonly run: () => unknown;
}

export type RunStep = (step: Step) => unknown;

/** False when a step has ended the list. */
export const runSteps = async (steps: readonly Step[], runStep: RunStep): Promise<boolean> => {
  for (const step of steps) {
    if ((await runStep(step)) === 'stop') return false;
  }
  return true;
};

/** For steps that don't depend on each other: all of them run, then the failures are raised as one. */
export const runEachStep = (steps: readonly Step[], runStep: RunStep): void => {
  const failures = steps.flatMap((step) => {
    try {
      runStep(step);
      return [];
    } catch (error) {
      return [error];
    }
  });
  if (failures.length > 0) throw new Error(failures.map(errorText).join('; '), { cause: failures[0] });
};
