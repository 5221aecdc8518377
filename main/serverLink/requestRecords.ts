/** The journal and the queue of this player, in his user-data folder. */
import { randomUUID } from 'node:crypto';
import path from 'node:path';
import type { LocalDiagnostics } from '../diagnostics/localDiagnostics.ts';
import { pendingDiagnosticId } from '../diagnostics/serverFailures.ts';
import { createPendingQueue } from './pendingQueue.ts';
import { createRequestJournal } from './requestJournal.ts';
import { createFileStorage } from './storedEntries.ts';

/** Without them nothing could be asked of the server safely. */
export const requestFiles = { journal: 'request-journal.json', queue: 'pending-queue.json' } as const;

export const createRequestRecords = (
  userData: string,
  localDiagnostics: Pick<LocalDiagnostics, 'record'>,
  now: () => string,
) => ({
  requestJournal: createRequestJournal({
    storage: createFileStorage(path.join(userData, requestFiles.journal)),
    uuid: randomUUID,
    now,
  }),
  pendingQueue: createPendingQueue({
    storage: createFileStorage(path.join(userData, requestFiles.queue)),
    now,
    onDiagnostic: (event, { id, type, attempts, requestId }, code) => {
      const correlation_id = pendingDiagnosticId(id, requestId);
      const context = { operation_type: type, operation_id: correlation_id, attempts, error_code: code };
      localDiagnostics.record({ event, correlation_id, context });
    },
  }),
});
