/**
 * A forgotten error must not end a flight of several hours, nor leave the save unsealed. `record` must not fail: a player who
 * started the game by a double click has no console, so that nothing else would be left of the error.
 */
export const outliveErrors = (record: (error: unknown) => void): void => {
  // Whoever read the log may be gone, with the terminal for one: telling of that would fail again, without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);
  process.on('uncaughtException', (error) => {
    console.error('[app]', error);
    record(error);
  });
};
