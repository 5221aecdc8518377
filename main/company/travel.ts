/** Takes the player to another airport without a mission, alone or with an aircraft. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface TravelServices extends Pick<EconomyMirror, 'applyEconomyMirror'>, Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
}

export const createTravelHandler =
  ({ v1Caller, save, applyEconomyMirror }: TravelServices): PageCallHandlers['v1:travel'] =>
  async (from_icao, to_icao, aircraftId, next) => {
    const aircraft = aircraftId === null ? null : findAircraft(save.getGameStateDb(), aircraftId);
    const aircraft_instance_id = aircraft?.server_instance_id || null;
    if (aircraftId !== null && !aircraft_instance_id) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const wish = `travel:${from_icao ?? ''}:${to_icao}:${aircraft_instance_id ?? ''}`;
    const result = await v1Caller.mutate('travel', { from_icao, to_icao, aircraft_instance_id }, wish, { next });
    if (!result.ok) return result;
    const { economy, movement } = result.data;
    applyEconomyMirror(economy);
    return { ...result, data: { ...result.data, current_airport_icao: movement.user?.current_airport_icao ?? null } };
  };
