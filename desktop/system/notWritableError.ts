/** Returns the error for a file or folder that the program needs but can't write. The error's `path` says which one. */
export const notWritableError = (path: string, cause: unknown): Error =>
  Object.assign(new Error('USER_DATA_NOT_WRITABLE', { cause }), { path });
