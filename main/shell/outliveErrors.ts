/** A forgotten error must not end a flight of several hours, nor leave the save unsealed. */
export const outliveErrors = (): void => {
  // Whoever read the log may be gone, with the terminal for one: telling of that would fail again, without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);
  process.on('uncaughtException', (error) => console.error('[app]', error));
};
