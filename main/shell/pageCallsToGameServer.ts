/** Collects the handlers that need the game server, and those that tell the page about the connection to the server. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { createCompanyCallHandlers } from '../company/companyCalls.ts';
import { type CompanyFoundingServices, createCompanyFoundingHandler } from '../company/companyFoundingOnServer.ts';
import { createHubAndOfficeHandlers } from '../company/hubAndOffice.ts';
import { logTimeOfPageStep } from '../diagnostics/operationTimestampsAndDurations.ts';
import { createMaintenanceOperations, type MaintenanceOperationServices } from '../fleet/maintenanceOperations.ts';
import { type CompetitiveContractServices, createCompetitiveContractHandlers } from '../flight/competitiveContracts.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import { createPing, type PingServices } from '../serverLink/ping.ts';
import { createRecruitmentHandlers } from '../staff/recruitment.ts';
import { createStaffTrainingHandlers } from '../staff/staffTraining.ts';
import { createStaffUploadHandlers } from '../staff/staffUpload.ts';

type ServerHandlerServices = CompanyFoundingServices &
  CompetitiveContractServices &
  MaintenanceOperationServices &
  PingServices &
  Pick<GameServerClient, 'serverAvailability' | 'currentPendingSettlementCount' | 'requestJournal'>;

const forbidden = (): V1Failure => ({ ok: false, status: 403, code: 'FORBIDDEN', retryable: false });

export const createServerHandlers = (services: ServerHandlerServices) => {
  const { v1Caller, requestContext, requestJournal } = services;
  const { handlers: contractHandlers, retryAbandon } = createCompetitiveContractHandlers(services);
  const maintenance = createMaintenanceOperations(services);

  const handlers = {
    'v1:ping': createPing(services),
    'v1:server-availability': services.serverAvailability,
    'v1:pending-settlements-count': services.currentPendingSettlementCount,
    'v1:pending-requests': () => {
      const { accountId } = requestContext.capture();
      return requestJournal.pending().filter((request) => request.accountId === accountId);
    },
    'v1:next-steps': () => requestJournal.openSteps(requestContext.capture().accountId),
    'v1:end-next-steps': (over) =>
      requestJournal.endSteps(requestContext.capture().accountId, ({ requestId, next }) =>
        'kind' in over ? next.kind === over.kind : requestId === over.requestId,
      ),

    'v1:account-new-game': createCompanyFoundingHandler(services),
    ...createCompanyCallHandlers(v1Caller),
    ...createHubAndOfficeHandlers(services),
    ...createRecruitmentHandlers(services),
    ...createStaffTrainingHandlers(services),
    ...createStaffUploadHandlers(services),
    ...contractHandlers,
    ...maintenance.handlers,

    'v1:diag-mark': logTimeOfPageStep,
    'v1:mission-dev-fast-forward': forbidden,
    'v1:ai-dev-fast-forward': forbidden,
    'v1:dev-grant': forbidden,
  } satisfies Partial<PageCallHandlers>;
  return { handlers, retrySenders: { COMPETITIVE_MISSION_ABANDON: retryAbandon, ...maintenance.retrySenders } };
};
