/** Answers the page's calls about the company's staff: who is hired, where they work, and how they are trained. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAssignmentSync } from './assignmentSync.ts';
import { createCrewAssignmentHandlers } from './crewAssignments.ts';
import { createRecruitmentHandlers } from './recruitment.ts';
import { createStaffTrainingHandlers } from './staffTraining.ts';
import { createStaffUploadHandlers } from './staffUpload.ts';

interface StaffServices {
  readonly shared: SharedServices;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
}

export const createStaffHandlers = ({ shared, gameServer, mirror }: StaffServices) => {
  const handlers = {
    ...createRecruitmentHandlers({ ...gameServer, ...mirror }),
    ...createCrewAssignmentHandlers({ ...shared, ...gameServer, ...mirror }),
    ...createStaffTrainingHandlers({ ...shared, ...gameServer, ...mirror }),
    ...createStaffUploadHandlers({ ...shared, ...gameServer }),
    'v1:employee-sync-assignments': createAssignmentSync({ ...shared, ...gameServer, ...mirror }),
  } satisfies Partial<PageCallHandlers>;
  return { handlers };
};
