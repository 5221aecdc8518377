/** In full: a bare name is looked for in the current folder first, and so one that lies there would run. */
export const windowsProgram = (name: string): string => `${process.env.SystemRoot ?? 'C:\\Windows'}\\System32\\${name}`;
