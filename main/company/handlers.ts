/** Answers the page's calls about the company as a whole: its founding, money, hub and names, and the player's journeys. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ReferenceFiles } from '../../reference/databases.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import type { CloudBackupServices } from '../serverLink/cloud/cloudBackupServices.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAccountRename } from './accountRename.ts';
import { createCompanyCallHandlers } from './companyCalls.ts';
import { createCompanyFoundingHandler } from './companyFoundingOnServer.ts';
import { type CompanyUploadServices, createCompanyUploadHandlers } from './companyUpload.ts';
import { createHubAndOfficeHandlers } from './hubAndOffice.ts';
import { createSaveReset } from './resetSave.ts';
import { createRewardMailHandlers } from './rewardMails.ts';
import { createTravelHandler } from './travel.ts';

interface CompanyServices extends Pick<CompanyUploadServices, 'importAircraft' | 'importEmployees'> {
  readonly shared: SharedServices & { readonly save: SaveDatabaseAccess };
  readonly databaseFiles: ReferenceFiles;
  readonly ownership: AccountSaveOwnership;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
  readonly cloud: CloudBackupServices;
}

export const createCompanyHandlers = (services: CompanyServices) => {
  const { shared, databaseFiles, ownership, gameServer, mirror, cloud, importAircraft, importEmployees } = services;
  const saveReset = createSaveReset({ ...shared, ...databaseFiles, ...gameServer, ownership });
  const handlers = {
    'v1:account-new-game': createCompanyFoundingHandler({ ...shared, ...gameServer, ...mirror, ...cloud }),
    'v1:account-rename': createAccountRename({ ...shared, ...gameServer, ...mirror }),
    'v1:travel': createTravelHandler({ ...shared, ...gameServer, ...mirror }),
    ...createCompanyCallHandlers(gameServer.v1Caller),
    ...createHubAndOfficeHandlers({ ...shared, ...gameServer, ...mirror }),
    ...createRewardMailHandlers({ ...shared, ...gameServer, ...mirror }),
    ...createCompanyUploadHandlers({ ...shared, ...gameServer, ...mirror, importAircraft, importEmployees }),
    ...saveReset.handlers,
  } satisfies Partial<PageCallHandlers>;
  return { handlers, resetCanonicalSave: saveReset.resetCanonicalSave };
};
