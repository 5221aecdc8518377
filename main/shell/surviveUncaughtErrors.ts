type RecordError = (error: unknown) => void;

/**
 * Keeps the game running after an uncaught error, because a crash would cost the player a flight of several hours. Once the
 * diagnostic log is open, call the returned function with `record`, which writes an error into the log. `record` also gets all
 * earlier errors, and must not throw.
 */
export const surviveUncaughtErrors = (): ((record: RecordError) => void) => {
  const early: unknown[] = [];
  let record: RecordError = (error) => void early.push(error);
  // If the terminal that shows the output is closed, each write fails. Reporting the failure there would fail again, without end.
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
