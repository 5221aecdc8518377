/** A mission that was never registered with a server, flown while nobody is signed in. */
import { flightDropBonus, rollItemDrop } from '../../rules/flight/itemDrop.ts';
import { LANDING_REP } from '../../rules/flight/landingGrade.ts';
import { calcRealFlightSeconds } from '../../rules/missions/breakdown.ts';
import { sumCrewSkill, userCopilotReputationBonus } from '../../rules/missions/crewSkills.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { FlownFlight } from './flownFlight.ts';
import { bringAircraftToArrival, findFlownAircraft } from './localArrival.ts';

const BUST_CHANCE = 0.3;
const BUST_REPUTATION = -10;

/** `defence`: the part of a loss that the dispatcher wards off. */
const changeReputation = ({ landing, copilot, reputationDefence: defence }: FlownFlight, isBusted: boolean): number => {
  const { reputation: before, addReputation } = usePlayerStore.getState();
  const soften = (change: number) => (change < 0 && defence > 0 ? Math.ceil(change * (1 - defence)) : change);
  addReputation(soften(LANDING_REP[landing.grade]));
  if (isBusted) addReputation(soften(BUST_REPUTATION));
  addReputation(userCopilotReputationBonus(copilot), { flat: true });
  // Tenths don't add up exactly.
  return Number((usePlayerStore.getState().reputation - before).toFixed(10));
};

const findItems = async ({ arrival, captain, copilot }: FlownFlight): Promise<readonly string[]> => {
  const catalogue = await window.itemsAPI.getAll();
  const crew = [captain, copilot];
  const drops = rollItemDrop(
    { isoCountry: arrival?.iso_country ?? null, isoRegion: arrival?.iso_region ?? null },
    {
      p04: sumCrewSkill(crew, 'P04'),
      p05: sumCrewSkill(crew, 'P05'),
      level: flightDropBonus(usePlayerStore.getState().level),
    },
    catalogue,
    Math.random,
  );
  return drops;
};

export const realFlightSeconds = ({ timing, flightMin, plannedHours }: FlownFlight): number =>
  calcRealFlightSeconds({ ...timing, nowMs: Date.now(), fallbackActualFlightHours: flightMin / 60 || plannedHours });

export const settleLocally = async (flight: FlownFlight): Promise<ServerSettlement> => {
  const { mission, captain, copilot, distanceNm, type, settlement } = flight;
  const drops = await findItems(flight).catch(() => []);
  const evasion = sumCrewSkill([captain, copilot], 'P14');
  const isBusted = mission.missionType === 'Smuggling' && Math.random() < BUST_CHANCE * Math.max(0, 1 - evasion);
  const reputation_delta = changeReputation(flight, isBusted);
  usePlayerStore.getState().setCurrentAirport(mission.arrival);
  const aircraft = findFlownAircraft(flight);
  const way = { arrival: mission.arrival, distanceNm, cruiseSpeedKts: type.cruiseKts };
  if (aircraft) bringAircraftToArrival(aircraft, { ...way, captain, copilot });
  const special_granted = mission.isCompetitive ? 0 : usePlayerStore.getState().addFlightSeconds(realFlightSeconds(flight));
  return { ...settlement, reputation_delta, smuggling_busted: isBusted, drops, special_granted };
};
