/** Returns a Windows program's full path. With the name alone, a program of that name in the current folder could run instead. */
export const getSystem32ProgramPath = (name: string): string => `${process.env.SystemRoot ?? 'C:\\Windows'}\\System32\\${name}`;
