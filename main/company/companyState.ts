/** Compares what the save and the server say about the company. */
import type { Database } from 'better-sqlite3';
import type { CompanyDifferencesFromServer, SaveServerDifference } from '../../bridge/v1/company.ts';
import type { InventoryRow } from '../../rules/records/items.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { ServerCompany, ServerItem } from '../../rules/records/server/company.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';

type Stack = Pick<InventoryRow, 'item_id' | 'quantity'>;

export interface SavedCompanyState {
  readonly hubIcao: string | null;
  readonly currentAirportIcao: string | null;
  readonly officeLevel: number;
  readonly hubTransferUsed: number;
  readonly trainingManual: number;
  readonly pilotRatingIndex: number;
  readonly career: {
    readonly totalFlights: number;
    readonly totalDistanceNm: number;
    readonly totalFlightTimeMin: number;
    readonly totalEarnings: number;
    /** Always 0, because only the server counts the hired crews' missions. */
    readonly aiMissionsDone: 0;
  };
  readonly items: readonly Stack[];
}

export const readSavedCompanyState = (db: Database): SavedCompanyState => {
  const user = db.prepare<[], UserStatusRow>('SELECT * FROM user_status WHERE id = 1').get();
  const items = db.prepare<[], Stack>('SELECT item_id, quantity FROM inventory WHERE quantity > 0').all();
  return describe(user, readMainHub(db), items);
};

/** Returns the state of an empty company when the save can't be read. */
export const readLocalStateSnapshot = (getGameStateDb: () => Database): SavedCompanyState => {
  try {
    return readSavedCompanyState(getGameStateDb());
  } catch (error) {
    console.error('[v1:company] The company could not be read from the save:', error);
    return describe(undefined, null, []);
  }
};

const describe = (user: UserStatusRow | undefined, hubIcao: string | null, items: readonly Stack[]): SavedCompanyState => ({
  hubIcao,
  currentAirportIcao: user?.current_airport_icao ?? null,
  officeLevel: user?.office_level ?? 1,
  hubTransferUsed: user?.hub_transfer_used ?? 0,
  trainingManual: user?.training_manual ?? 0,
  pilotRatingIndex: user?.pilot_rating_index ?? 0,
  career: {
    totalFlights: user?.total_flights ?? 0,
    totalDistanceNm: user?.total_distance_nm ?? 0,
    totalFlightTimeMin: user?.total_flight_time ?? 0,
    totalEarnings: user?.total_earnings ?? 0,
    aiMissionsDone: 0,
  },
  items,
});

const difference = <Value>(local: Value, server: Value): SaveServerDifference<Value> | null =>
  local === server ? null : { local, server };

export const planCompanyReconcile = (
  local: SavedCompanyState,
  company: ServerCompany,
  serverItems: readonly Pick<ServerItem, 'item_id' | 'quantity'>[],
): CompanyDifferencesFromServer => {
  const countOf = (items: readonly Stack[], id: string): number =>
    Math.max(0, Math.floor(items.find(({ item_id }) => item_id === id)?.quantity ?? 0));
  const ids = [...new Set([...local.items, ...serverItems].map(({ item_id }) => item_id))].sort();
  return {
    hub: difference(local.hubIcao || null, company.hub?.icao ?? null),
    office: difference(local.officeLevel, company.office_level),
    trainingManual: difference(local.trainingManual, company.training_manual),
    hubTransferUsed: difference(Number(local.hubTransferUsed > 0), Number(company.hub_transfer_used)),
    items: ids.flatMap((item_id) => {
      const differs = difference(countOf(local.items, item_id), countOf(serverItems, item_id));
      return differs ? [{ item_id, ...differs }] : [];
    }),
  };
};
