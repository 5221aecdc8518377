/** Writes a flight into the player's own records: the flight log, the ledger, the aircraft and the items. */
import type { TotalsAfterFlight } from '../../bridge/gameState.ts';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { flightLogAircraftIdentity } from '../../rules/flight/aircraftIdentityForFlightLog.ts';
import { ledgerEntryKeyBuilders } from '../../rules/ledgerEntryKeyBuilders.ts';
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { bookCash } from '../state/cashBook.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { writeUntilDone } from '../state/readAndWriteSave.ts';
import { updateCompanyFromServer } from '../state/updateCompanyFromServer.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import type { FlownFlight } from './flownFlight.ts';

/** How many of the newest ledger entries are searched for the pay of a flight. */
const RECENT = 200;

/** Returns the weather bonus as a factor, such as 1.3 when it adds 30 % to the base pay. */
export const getWeatherPayFactor = ({ base_reward, weather_bonus }: ServerSettlement): number =>
  base_reward > 0 ? 1 + weather_bonus / base_reward : 1;

/** Returns the experience that the player gains, including the share from the staff's work. */
export const awardedXp = ({ xp_gained, player_xp_bonus = 0 }: ServerSettlement): number => xp_gained + player_xp_bonus;

/** Writes the flight into the flight log. `settlement` is null for a check ride, which brings no money. */
export const logFlight = async (flight: FlownFlight, settlement: ServerSettlement | null, flightMin: number): Promise<void> => {
  const { mission, departure, landing, landed, distanceNm, weather } = flight;
  const offer = mission.offerId || mission.token;
  const row = {
    // Because of this key, a flight that is reported again isn't logged a second time.
    source_key: offer ? ledgerEntryKeyBuilders.offer(offer) : null,
    dep: mission.departure,
    arr: mission.arrival,
    ...flightLogAircraftIdentity(mission.isCheckRide === true, landed, flight.own ?? null),
    mission_type: mission.missionType,
    base_reward: settlement?.base_reward ?? 0,
    fuel_cost: settlement?.fuel_cost ?? 0,
    landing_fee: settlement?.landing_fee ?? 0,
    lighting_fee: settlement?.lighting_fee ?? 0,
    weather_mult: settlement ? getWeatherPayFactor(settlement) : 1,
    region_bonus: settlement?.region_bonus ?? 0,
    net_earned: settlement?.net_earned ?? 0,
    xp_gained: settlement ? awardedXp(settlement) : 0,
    landing_grade: landing.grade,
    landed_fpm: landing.fpm > 0 ? landing.fpm : null,
    dep_lon: departure?.lon ?? 0,
    distance_nm: distanceNm,
    flight_time_min: flightMin,
    weather_cat: weather.departure,
    is_check_ride: mission.isCheckRide ? 1 : 0,
  } as const;
  await writeUntilDone(() => window.flightLogAPI.addFlight(row));
};

/** Returns the text of the ledger entry: the route, the aircraft and the costs. */
const describe = (flight: FlownFlight, { fuel_cost, landing_fee, lighting_fee }: ServerSettlement): string => {
  const { departure, arrival } = flight.mission;
  const route = `${msfsAirportCode(departure)}→${msfsAirportCode(arrival)}`;
  const { own: aircraft } = flight;
  const label = aircraft?.short_name || aircraft?.name;
  if (!label) return route;
  const registration = aircraft?.registration ? ` (${aircraft.registration})` : '';
  const costs = `${t('tx_fuel')} -$${formatNumber(fuel_cost)} · ${t('cp_tx_landing')} -$${formatNumber(landing_fee + lighting_fee)}`;
  return `${route}|${label}${registration}|${costs}`;
};

/** Adds the description to the ledger entry of the pay, which the main process has already booked. */
export const addRewardDescription = async (flight: FlownFlight, settlement: ServerSettlement): Promise<void> => {
  const { txn_id, net_earned } = settlement;
  if (!txn_id) return;
  await bookCash(
    { data: { economy: usePlayerStore.getState() } },
    {
      type: 'MISSION_REWARD',
      amount: net_earned,
      description: describe(flight, settlement),
      key: ledgerEntryKeyBuilders.transaction(txn_id),
    },
  );
};

/** Adds one to the aircraft's number of missions. Returns the new number for the save, or undefined when the aircraft is gone. */
export const incrementMissionCount = ({ own }: FlownFlight): TotalsAfterFlight['aircraft'] => {
  // The aircraft is looked up again, because a leased one might have been returned to its owner since the landing.
  const aircraft = findAircraft(own?.id);
  if (!aircraft) return undefined;
  const { id } = aircraft;
  const mission_count = (aircraft.mission_count ?? 0) + 1;
  usePlayerStore.getState().patchAircraft(id, { mission_count });
  return { id, mission_count };
};

/** Whether the ledger already holds the pay, as it does when the server's first answer was lost or came late. */
export const isPayBooked = async ({ txn_id }: ServerSettlement): Promise<boolean> => {
  if (!txn_id) return false;
  const booked = await window.flightLogAPI.getTransactions(RECENT);
  return booked.some(({ source_key }) => source_key === ledgerEntryKeyBuilders.transaction(txn_id));
};

/** Adds the items that were found on the flight to the player's inventory, and returns their catalogue entries. */
export const addFoundItemsToInventory = async (
  itemIds: readonly string[],
  wasPaidBefore: boolean,
): Promise<readonly ItemDefinition[]> => {
  if (itemIds.length === 0) return [];
  // If the server had already paid the flight after an earlier report, the items might be in the inventory already. So the
  // inventory is updated from the server instead.
  if (wasPaidBefore) await updateCompanyFromServer();
  else for (const item_id of itemIds) await window.inventoryAPI.addItem({ item_id, source: 'DROP' });
  const catalogue = await window.itemsAPI.getAll();
  return itemIds.flatMap((itemId) => catalogue.find(({ item_id }) => item_id === itemId) ?? []);
};
