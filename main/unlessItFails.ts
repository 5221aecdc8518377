import { errorText } from './errorText.ts';

/** For a step without which the rest holds all the same: a failure is only logged, under this tag. */
export const unlessItFails = (tag: string, work: () => void): void => {
  try {
    work();
  } catch (error) {
    console.error(tag, errorText(error));
  }
};
