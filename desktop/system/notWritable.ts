/** The error of a file or folder that the program needs and may not write. It names the place, as the system's own errors do. */
export const notWritable = (path: string, cause: unknown): Error =>
  Object.assign(new Error('USER_DATA_NOT_WRITABLE', { cause }), { path });
