type RecordError = (error: unknown) => void;

/**
 * A forgotten error must not end a flight of several hours, nor leave the save unsealed. A player who started the game by a
 * double click has no console: once there is a diagnostic log, the returned function hands it the errors, those of the start
 * too. What records them must not fail.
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
