/**
 * Builds aircraft from blueprints at the hub. The client chooses the new aircraft's grade at random, and sends it to the server.
 * The server stores this grade, and refuses any other one later.
 */
import { CRAFT_DEFS } from '../../rules/fleet/aircraftCrafting.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { removeItems } from '../inventory.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { createAircraft } from './createAircraft.ts';
import { findAircraft, putAircraftAtAirport } from './fleet.ts';
import { checkHangarSpace } from './hangarSpace.ts';

type Craft = 'POST /v1/operations/craft';

export const buildAircraftFromBlueprints = (
  context: EndpointContext,
  { craft_type }: Pick<ServerRequest<Craft>, 'craft_type'>,
): ServerReplyData<Craft> => {
  const { game, reference } = context;
  const plan = refuseIfMissing(CRAFT_DEFS.find(({ key }) => key === craft_type));
  const type = refuseIfMissing(reference.aircraft.getById(plan.aircraftId), 'UNKNOWN_TYPE');
  const { icao } = refuseIfMissing(game.company.hub, 'NO_HUB');
  checkHangarSpace(context);
  for (const blueprint of plan.blueprints) removeItems(context, blueprint);
  context.pay(plan.price, 'CRAFT');
  const aircraft = createAircraft(type, { at: icao });
  game.aircraft.push(aircraft);
  putAircraftAtAirport(context, aircraft, icao);
  return {
    economy: game.economy,
    aircraft,
    inventory: game.inventory,
    craft: { instance_id: aircraft.instance_id, aircraft_type_id: type.aircraft_id, cost: plan.price },
  };
};

type Grade = 'POST /v1/operations/craft/grade';

export const storeAircraftGrade = (
  context: EndpointContext,
  { instance_id, grade }: ServerRequest<Grade>,
): ServerReplyData<Grade> => {
  const aircraft = findAircraft(context, instance_id);
  aircraft.craft_grade ??= grade;
  if (aircraft.craft_grade !== grade) throw conflict('ALREADY_GRADED');
  return { aircraft, instance_id, craft_grade: grade };
};
