import { errorText } from './errorText.ts';

/** A file that can't be read or written just now. It may be sound: whoever needs it stops, and tries again at the next start. */
export class FileUnavailable extends Error {
  readonly file: string;

  constructor(file: string, cause: unknown) {
    super(`${file}: ${errorText(cause)}`, { cause });
    this.file = file;
  }
}
