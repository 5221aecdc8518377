/** The page's channels for aircraft that move, the player's own journeys, and aircraft that are built. */
import type { Handlers } from '../../bridge/objects.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { localFailure } from '../serverLink/v1Response.ts';
import { createRelocation, type RelocationServices } from './relocation.ts';
import { createTransitArrival, type TransitArrivalServices } from './transitArrival.ts';

type FleetServices = RelocationServices & TransitArrivalServices;

export const createFleetHandlers = (services: FleetServices) => {
  const { v1Caller, save, applyEconomyMirror } = services;
  const { relocate, retryFerries } = createRelocation(services);
  const { arrive, retryArrival } = createTransitArrival(services);

  const handlers = {
    'v1:aircraft-relocate': relocate,
    'v1:transit-arrive': arrive,

    'v1:travel': async (from_icao, to_icao, aircraftId) => {
      const aircraft = aircraftId === null ? null : findAircraft(save.getGameStateDb(), aircraftId);
      const aircraft_instance_id = aircraft?.server_instance_id || null;
      if (aircraftId !== null && !aircraft_instance_id) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
      const wish = `travel:${from_icao ?? ''}:${to_icao}:${aircraft_instance_id ?? ''}`;
      const result = await v1Caller.mutate('travel', { from_icao, to_icao, aircraft_instance_id }, wish);
      if (!result.ok) return result;
      const { economy, movement } = result.data;
      applyEconomyMirror(economy);
      return { ...result, data: { ...result.data, current_airport_icao: movement.user?.current_airport_icao ?? null } };
    },

    'v1:aircraft-craft': async (craft_type, location_icao) => {
      const wish = `craft:${craft_type}:${location_icao ?? ''}`;
      const result = await v1Caller.mutate('craftAircraft', { craft_type, location_icao }, wish);
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:aircraft-craft-grade': (instance_id, grade) =>
      v1Caller.mutate('craftGrade', { instance_id, grade }, `craft-grade:${instance_id}`),
  } satisfies Partial<Handlers>;
  return { handlers, retryFerries, retrySenders: { AIRCRAFT_TRANSIT_ARRIVAL: retryArrival } };
};
