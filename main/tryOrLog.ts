import { errorText } from './errorText.ts';

/** Runs a step that the program can do without. If the step fails, the error is only logged, with `tag` before it. */
export const tryOrLog = (tag: string, work: () => void): void => {
  try {
    work();
  } catch (error) {
    console.error(tag, errorText(error));
  }
};
