/**
 * Ends hired crews' missions that come from old saves, and that the server has no record of. The result is computed here by the
 * server's rules, and aircraft and crew are moved, but no money is paid.
 */
import type { AiMissionResult } from '../../bridge/aiMissions.ts';
import { AI_TYPICAL_PAX, isPaidPerPassenger } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import { litresPerHour } from '../../rules/fleet/ferry.ts';
import { rollItemDrop } from '../../rules/flight/itemsFoundOnMission.ts';
import { pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { calcIncomeFromCrewFlight } from '../../rules/missions/flightPay.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import { COPILOT_XP_SHARE, pilotFlightXp } from '../../rules/staff/staffExperience.ts';
import { bringAircraftToArrival } from '../settlement/arrivalWithoutServer.ts';
import {
  applyAircraftEventWithoutServer,
  changeAircraftWithoutServer,
  isAircraftUnknownToServer,
  sendAircraftHomeWithoutServer,
} from '../state/aircraftUnknownToServer.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { fetchMetars } from '../weather/fetchMetars.ts';
import { getCachedMetar } from '../weather/metarCache.ts';
import { getAiAirportCoords } from './crewMission.ts';

/** Frees the aircraft for its next mission, or sends it to the hub if the player has asked for that. */
const freeAircraft = async (id: number): Promise<void> => {
  const find = () => findAircraft(id);
  const landed = find();
  if (!landed) return;
  changeAircraftWithoutServer(id, { mission_count: (landed.mission_count ?? 0) + 1 });
  // Aircraft that the server has a record of are left out, because the main process moves them.
  if (!isAircraftUnknownToServer(landed) || landed.ai_status !== 'ON_MISSION_AI') return;
  applyAircraftEventWithoutServer(landed, 'AI_MISSION_COMPLETED');
  const [hub] = usePlayerStore.getState().hubIcaos;
  const free = find();
  if (!free?.hub_move_reserved || !hub) return;
  await sendAircraftHomeWithoutServer(free, hub).catch((error) => console.warn('[AI] no way home:', error));
};

interface OldMissionEnd {
  readonly result: AiMissionResult;
  /** The experience that the crew gains: first the captain's, then the copilot's. */
  readonly xp: readonly number[];
  readonly drops: readonly string[];
}

/**
 * Computes the mission's result, and moves aircraft and crew. If the aircraft or its captain has left the company, returns null,
 * and the mission's row keeps its current reward.
 */
export const endMissionFromOldSave = async (row: AiMissionRow): Promise<OldMissionEnd | null> => {
  const { id, from_icao, to_icao, distance_nm, cruise_speed_kts } = row;
  const { employees, addEmployeeXp } = useStaffStore.getState();
  const find = (hiredId: number | null) => employees.find(({ hired_id }) => hired_id === hiredId) ?? null;
  const [captain, copilot] = [find(row.pilot_hired_id), find(row.copilot_hired_id)];
  const { aircraft: fleet, level } = usePlayerStore.getState();
  const aircraft = fleet.find((each) => each.id === row.aircraft_own_id);
  if (!aircraft || !captain) return null;

  const [departure, arrival, type, items] = await Promise.all([
    getAiAirportCoords(from_icao),
    getAiAirportCoords(to_icao),
    window.aircraftAPI.getById(row.aircraft_id),
    window.itemsAPI.getAll(),
    fetchMetars([from_icao, to_icao], getUtcNow()),
  ]);
  const weatherAt = (icao: string) => getCachedMetar(icao)?.flightCat ?? null;
  const weather = { departureWeather: weatherAt(from_icao), arrivalWeather: weatherAt(to_icao) };
  const hours = distance_nm / cruise_speed_kts;
  const { category } = aircraft;
  const dispatcher = pickBestDispatcherClient(employees);
  const crew = [captain, copilot];
  const paid = calcIncomeFromCrewFlight(
    {
      missionType: isPaidPerPassenger(row) ? 'PAX' : 'Cargo',
      loadFactor: row.load_factor ?? 0.85,
      distanceNm: distance_nm,
      departure,
      arrival,
      weather: { departure: weather.departureWeather, arrival: weather.arrivalWeather },
      aircraft: {
        category,
        maxPax: type?.max_pax ?? AI_TYPICAL_PAX[category] ?? 3,
        cargoCapKg: row.cargo_capacity_kg ?? type?.cargo_capacity_kg ?? null,
        premiumMultiplier: type?.premium_reward_multiplier,
        cruiseKts: cruise_speed_kts,
        litresPerHour: litresPerHour(type?.fuel_burn_lph, category),
      },
      crew: { pilots: crew, dispatcher },
      playerLevel: level,
      startedAt: row.started_at,
    },
    { rng: Math.random },
  );

  const way = { arrival: to_icao, distanceNm: distance_nm, cruiseSpeedKts: cruise_speed_kts };
  bringAircraftToArrival(aircraft, { ...way, captain, copilot });
  await freeAircraft(aircraft.id);
  const xp = crew.map((pilot, seat) => {
    if (!pilot) return 0;
    const learnt = pilotFlightXp({ hours, ...weather, ratio: seat === 0 ? 1 : COPILOT_XP_SHARE });
    addEmployeeXp(pilot.hired_id, learnt);
    return learnt;
  });
  return {
    result: {
      id,
      reward: paid.netEarned,
      base_amt: paid.baseReward,
      lv15_amt: paid.levelBonus,
      region_amt: paid.regionBonus,
      continent_amt: paid.continentBonus,
      weather_amt: paid.weatherBonus,
      fuel_amt: paid.fuelCost,
      pilot_skill_amt: paid.pilotSkillBonus,
      dispatcher_skill_amt: paid.dispatcherSkillBonus,
      d02_hired_id: dispatcher?.hired_id ?? null,
    },
    xp,
    drops: rollItemDrop(
      { isoCountry: arrival?.iso_country ?? null, isoRegion: arrival?.iso_region ?? null },
      { p04: sumCrewSkill(crew, 'P04'), p05: sumCrewSkill(crew, 'P05') },
      items,
      Math.random,
    ),
  };
};
