/** Answers the page's calls about moving aircraft, building aircraft from blueprints, and the player's own journeys. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { createTravelHandler } from '../company/travel.ts';
import { type AircraftRelocatorServices, createAircraftRelocator } from './aircraftRelocator.ts';
import { createTransitArrival, type TransitArrivalServices } from './transitArrival.ts';

type FleetServices = AircraftRelocatorServices & TransitArrivalServices;

export const createFleetHandlers = (services: FleetServices) => {
  const { v1Caller, applyEconomyMirror } = services;
  const { relocate, retryFerries } = createAircraftRelocator(services);
  const { arrive, retryArrival } = createTransitArrival(services);

  const handlers = {
    'v1:aircraft-relocate': relocate,
    'v1:transit-arrive': arrive,
    'v1:travel': createTravelHandler(services),
    'v1:aircraft-craft': async (craft_type, location_icao) => {
      const wish = `craft:${craft_type}:${location_icao ?? ''}`;
      const result = await v1Caller.mutate('craftAircraft', { craft_type, location_icao }, wish);
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:aircraft-craft-grade': (instance_id, grade) =>
      v1Caller.mutate('craftGrade', { instance_id, grade }, `craft-grade:${instance_id}`),
  } satisfies Partial<PageCallHandlers>;
  return { handlers, retryFerries, retrySenders: { AIRCRAFT_TRANSIT_ARRIVAL: retryArrival } };
};
