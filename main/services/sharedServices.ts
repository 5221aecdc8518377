/**
 * The services that most folders of the main process share. Each folder picks those that it needs, in types such as
 * `EarningsCollectorServices`.
 */
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { RequestContextService } from '../accountAndSaveOfRequest.ts';
import type { ClockWithServerTime } from '../clock.ts';
import type { Diagnostics } from '../diagnostics/diagnostics.ts';
import type { PushToWindow } from '../handlers.ts';
import type { Mailbox } from '../save/mailbox/mailbox.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';

export interface SharedServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly reference: ReferenceQueries;
  readonly mailbox: Mailbox;
  readonly requestContext: RequestContextService;
  readonly diagnostics: Diagnostics;
  readonly pushToWindow: PushToWindow;
  readonly clock: ClockWithServerTime;
}
