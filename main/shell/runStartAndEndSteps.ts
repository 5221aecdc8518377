/** The start and the end of the program are lists of steps, so that their order can be read in one place. */
import { errorText } from '../errorText.ts';

export interface Step {
  readonly name: string;
  /** Runs the step. When it returns "stop", the steps after it are left out. */
  readonly run: () => unknown;
}

export type StepRunner = (step: Step) => unknown;

/** Runs the steps one after the other. Returns false when a step has returned "stop". */
export const runSteps = async (steps: readonly Step[], runStep: StepRunner): Promise<boolean> => {
  for (const step of steps) {
    if ((await runStep(step)) === 'stop') return false;
  }
  return true;
};

/** Runs all steps, even if some fail, and then throws one error for all failures. For steps that don't depend on each other. */
export const runStepsDespiteErrors = (steps: readonly Step[], runStep: StepRunner): void => {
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
