/** Lets the player collect what a hired crew has earned, once the crew has arrived. */
import { rollItemDrop } from '../../rules/flight/itemsFoundOnMission.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { findAircraft, putAircraftAtAirport } from '../fleet/fleet.ts';
import { endLeaseAfterFlight } from '../fleet/leases.ts';
import { addItems } from '../inventory.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { storeEmployeeProgress } from '../staff/staffMembers.ts';
import { type CrewFlight, endCrewFlight, rewardFactorsOf, storeCrewFlightProgress, toMapFlight } from './hiredCrewFlights.ts';
import { calculateCrewExperienceGain, priceCrewFlight } from './pay.ts';

export const completeAndPayCrewFlight = (
  context: EndpointContext,
  session: CrewFlight,
  claimedSec: number,
): ServerReplyData<'POST /v1/ai-missions/collect'> => {
  const { game, reference, rng, time } = context;
  if (claimedSec < session.total_sec) throw conflict('NOT_READY');
  storeCrewFlightProgress(context, session, claimedSec);

  const aircraft = findAircraft(context, session.aircraft_instance_id);
  const type = refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE');
  const { cash, xp } = rewardFactorsOf(context, session);
  const { settlement, arrival, finds, wearPrevented, landingFee } = priceCrewFlight(context, session, type, { cash, rng });
  const [captain, copilot] = calculateCrewExperienceGain(context, session, xp);

  context.book(settlement.net_earned, 'AUTONOMOUS_FLIGHT');
  game.airportFees.landing += landingFee;
  game.airportFees.lighting += settlement.lighting_fee;
  game.aiMissionsDone += 1;
  const drops = rollItemDrop(
    { isoCountry: arrival.iso_country, isoRegion: arrival.iso_region },
    finds,
    reference.items.getAll(),
    rng,
  );
  addItems(context, drops);

  const hours = session.distance_nm / session.reward_snapshot.cruise_speed_kts;
  aircraft.hobbs_hours += session.total_sec / 3600;
  aircraft.remaining_life_hours = Number((aircraft.remaining_life_hours - hours * (1 - wearPrevented)).toFixed(2));
  putAircraftAtAirport(context, aircraft, session.arr_icao);
  const crew = [captain, copilot].flatMap((trained) => {
    const employee = game.employees.find(({ instance_id }) => instance_id === trained?.pilot?.server_instance_id);
    if (!employee || !trained?.pilot) return [];
    storeEmployeeProgress(employee, trained.pilot);
    employee.location_icao = session.arr_icao;
    return [employee];
  });

  const receipt = { ...settlement, captain_xp: captain?.learnt ?? 0, copilot_xp: copilot?.learnt ?? 0 };
  const { lighting_fee: _, ...kept } = receipt;
  session.completion_receipt = kept;
  session.anchor_elapsed_sec = session.total_sec;
  endCrewFlight(context, session, 'COMPLETED');

  const place = ({ instance_id }: { instance_id: string }) => ({ instance_id, location_icao: session.arr_icao });
  return {
    session_id: session.session_id,
    economy: game.economy,
    settlement: receipt,
    employees: crew,
    aircraft,
    movement: {
      cause: 'MISSION_COMPLETE',
      destination_icao: session.arr_icao,
      user: null,
      aircraft: [place(aircraft)],
      employees: crew.map(place),
    },
    ...endLeaseAfterFlight(context, aircraft.instance_id),
    inventory: game.inventory,
    drops,
    ai_missions_done: game.aiMissionsDone,
    completed_flight: toMapFlight({ ...session, completed_at: time }),
  };
};
