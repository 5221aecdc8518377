import { errorText } from './errorText.ts';

/** Thrown when a file can't be read or written at the moment. It may be undamaged, so the next start of the game tries again. */
export class FileUnavailableError extends Error {
  readonly file: string;

  constructor(file: string, cause: unknown) {
    super(`${file}: ${errorText(cause)}`, { cause });
    this.file = file;
  }
}
