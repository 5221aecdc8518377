/** For tests: diagnostics that write no files and have no save. */
import { tmpdir } from 'node:os';
import path from 'node:path';
import { systemClock } from '../clock.ts';
import { createDiagnostics, type Diagnostics } from './diagnostics.ts';

const nothing = (): undefined => undefined;

export const createSilentDiagnostics = (): Diagnostics => {
  const real = createDiagnostics({
    // Nothing is written, because this folder can't be created: its parent is a file.
    userData: path.join(import.meta.filename, 'never-written'),
    application: tmpdir(),
    packaged: true,
    clock: systemClock,
    openGameState: () => null,
    getGameStateDb: () => {
      throw new Error('SAVE_NOT_OPEN');
    },
    currentAccountScope: () => null,
  });
  const silent = { record: nothing, events: () => [], cleanup: nothing };
  return {
    ...real,
    localDiagnostics: { ...real.localDiagnostics, ...silent },
    syncFailureReporter: { record: nothing, headers: () => ({}), acknowledge: nothing },
    recordConnectionDiagnostic: nothing,
    aircraftAudit: {
      ...real.aircraftAudit,
      record: nothing,
      recordAircraftOperation: nothing,
      recordAircraftStateChange: nothing,
    },
  };
};
