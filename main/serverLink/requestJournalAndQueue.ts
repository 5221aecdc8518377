/** Opens the request journal and the queue of operations, which are two files in the user-data folder. */
import { randomUUID } from 'node:crypto';
import path from 'node:path';
import type { Clock } from '../clock.ts';
import { pendingDiagnosticId } from '../diagnostics/failedServerCalls.ts';
import type { LocalDiagnostics } from '../diagnostics/localDiagnostics.ts';
import { createPendingQueue } from './pendingQueue.ts';
import { createFileStorage, type TextStorage } from './pendingRequestStorage.ts';
import { createRequestJournal } from './requestJournal.ts';

/** The names of the two files. If one is lost, its requests can't be repeated safely. */
export const journalAndQueueFileNames = { journal: 'request-journal.json', queue: 'pending-queue.json' } as const;

const telling = (storage: TextStorage, onWritten: () => void): TextStorage => ({
  ...storage,
  write: (text) => {
    storage.write(text);
    onWritten();
  },
  writeOrHold: (text) => {
    storage.writeOrHold(text);
    onWritten();
  },
});

export const createRequestJournalAndQueue = (
  userData: string,
  localDiagnostics: Pick<LocalDiagnostics, 'record'>,
  clock: Pick<Clock, 'after'>,
  now: () => string,
  onJournalWritten: () => void,
) => {
  const journalFile = createFileStorage(path.join(userData, journalAndQueueFileNames.journal), clock);
  const queueFile = createFileStorage(path.join(userData, journalAndQueueFileNames.queue), clock);
  return {
    requestJournal: createRequestJournal({ storage: telling(journalFile, onJournalWritten), uuid: randomUUID, now }),
    pendingQueue: createPendingQueue({
      storage: queueFile,
      now,
      onDiagnostic: (event, { id, type, attempts, requestId }, code) => {
        const correlation_id = pendingDiagnosticId(id, requestId);
        const context = { operation_type: type, operation_id: correlation_id, attempts, error_code: code };
        localDiagnostics.record({ event, correlation_id, context });
      },
    }),
    writeHeldRecords: () => {
      journalFile.writeHeld();
      queueFile.writeHeld();
    },
  };
};
