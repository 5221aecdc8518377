/** Founds on the server the company that the page has just founded in the save. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import { readSaveReadiness } from '../save/isCompanyInSave.ts';
import { type CloudAuth, type CloudClient, LEGACY_CLOUD_SAVE_SLOT } from '../serverLink/cloud/saveBackupHttpClient.ts';
import { createContextSingleFlight } from '../serverLink/concurrentCallDeduplicator.ts';
import type { MutationBody } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface CompanyFoundingServices
  extends Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<CloudClient, 'getCloudSaveStatus'>,
    Pick<SharedServices, 'save' | 'requestContext'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  /** Null while nobody is signed in. */
  readonly getCloudAuth: () => CloudAuth | null;
}

export const createCompanyFoundingHandler = (services: CompanyFoundingServices): PageCallHandlers['v1:account-new-game'] => {
  const { save, v1Caller, requestContext } = services;

  /** Marks the cloud backup as synchronised. It holds the previous company, and would otherwise replace the new save at once. */
  const passOverOldBackup = async (): Promise<void> => {
    const context = requestContext.capture();
    const auth = services.getCloudAuth();
    const backup = auth && (await services.getCloudSaveStatus(auth, LEGACY_CLOUD_SAVE_SLOT));
    if (!backup?.exists || !requestContext.isCurrent(context)) return;
    save.getGameStateDb().prepare('UPDATE user_status SET cloud_synced_revision = ? WHERE id = 1').run(backup.revision);
  };

  const foundCompany = async () => {
    const body = readSaveReadiness(save.getGameStateDb) === 'READY' ? describeNewGame(save.getGameStateDb()) : null;
    if (!body) return localFailure('GAME_NOT_INITIALIZED', true);
    // All requests have the same fingerprint, so that an account gets only one new game, however often it asks.
    const result = await v1Caller.mutate('newGame', body, 'new-game');
    if (!result.ok) return result;
    services.applyEconomyMirror(result.data.economy);
    await passOverOldBackup();
    return result;
  };
  // A page that is reloaded during the founding asks again. Another request would be refused, since the company exists by then.
  const inContext = createContextSingleFlight();
  return () => inContext(requestContext.capture(), foundCompany);
};

/** Describes the new company for the server. Returns null while the save lacks a hub, an aircraft or an employee. */
const describeNewGame = (db: Database): MutationBody<'newGame'> | null => {
  const hub_icao = readMainHub(db);
  const aircraft = db
    .prepare<[], Pick<OwnedAircraftRow, 'id' | 'registration' | 'reg_country'>>(
      'SELECT id, registration, reg_country FROM owned_aircraft ORDER BY id LIMIT 1',
    )
    .get();
  const employee_local_id = db.prepare<[], number>('SELECT min(hired_id) FROM hired_employees').pluck().get();
  if (!hub_icao || !aircraft || !employee_local_id) return null;
  const { id, registration, reg_country } = aircraft;
  return { hub_icao, aircraft_local_id: id, employee_local_id, registration, reg_country };
};
