type RecordError = (error: unknown) => void;

/**
 * Keeps the game running after an error that nobody caught: it must not end a flight of several hours, nor leave the save
 * unsealed. A player who started the game by a double click has no console, so the errors also go to `record`, which the returned
 * function takes once there is a diagnostic log. `record` gets the earlier errors, too, and must not fail.
 */
export const outliveErrors = (): ((record: RecordError) => void) => {
  const early: unknown[] = [];
  let record: RecordError = (error) => void early.push(error);
  // Whoever read the log may be gone, with the terminal for one: telling of that would fail again, without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);
  process.on('uncaughtException', (error) => {
    console.error('[app]', error);
    record(error);
  });
  return (recordInLog) => {
    record = recordInLog;
    early.forEach(record);
  };
};
