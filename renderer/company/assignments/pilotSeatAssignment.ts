/**
 * Changes who sits in the company's aircraft. Employees first change seats in a draft, but the player's own change is sent at
 * once.
 */
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { journeyNm } from '../../../rules/airports/travel.ts';
import { distanceNm } from '../../../rules/flight/greatCircle.ts';
import {
  type CrewAssignmentCheckResult,
  canAssignEmployee,
  employeePositionIcao,
} from '../../../rules/missions/aircraftAndCrewEligibility.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { type CockpitSeat, pilotLicenceRatings } from '../../../rules/records/staff.ts';
import { isAircraftOnAir, isEmployeeCrewLocked } from '../../../rules/staff/aircraftAndCrewAvailability.ts';
import {
  type CrewCommitRequest,
  type CrewDraft,
  canPilotFlyOwnedAircraft,
  getAllCrewsInDraft,
  getCrewInDraft,
  putPilotInSeat,
} from '../../../rules/staff/crewChangeDrafts.ts';
import { categoryToRequiredRating } from '../../../rules/staff/licenceRatings.ts';
import { ANSWER_MISSING, usePendingCrewAssignStore } from '../../state/crewChanges.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useMissionPhase, useMissionStore } from '../../state/missionStore.ts';
import { type OpenRequests, useOpenRequests } from '../../state/openRequests.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { persistUserAircraft } from '../../state/playerAircraftAndCrewMissions.ts';
import { findAircraftByServerId, usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAircraftCatalogue, useAirports } from '../../state/referenceData.ts';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { applyServerAnswer, tellPlayerIfAnswerPending } from '../../state/serverAnswers.ts';
import { settle } from '../../state/settle.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { carryOutNextStep, type StepOutcome } from '../../state/stepsAfterAnswer.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';
import { closeStaffChooser, showStaffAssignmentMessage } from './assignments.ts';
import { useCrewDraft, waitForCrewChange } from './crewDraft.ts';

type Journey = ServerReplyData<'POST /v1/operations/travel'>;

type MissionStore = ReturnType<typeof useMissionStore.getState>;

/** Returns why the player can't change seats, such as during a mission. Returns null when nothing is in the way. */
export const findSeatObstacle = ({ activeMission, phase, acceptanceInFlightId }: MissionStore): TextKey | null => {
  if (acceptanceInFlightId !== null) return 'ans_missing';
  const isOver = activeMission === null || phase === 'COMPLETED' || (activeMission.isCheckRide && phase === 'IDLE');
  return isOver ? null : 'cp_assign_blocked_onair';
};

export const findPlayerLicenceRating = (index: number) => pilotLicenceRatings[index] ?? 'Single';

export const isRatingSufficient = (rating: string | null, { aircraft_id }: OwnedAircraft): boolean =>
  canPilotFlyOwnedAircraft(rating, aircraft_id, useAircraftCatalogue.getState().types ?? []);

/** Names the rating that the aircraft needs, because its category, such as "Turboprop", might not be the name of a rating. */
export const describeMissingRating = (rating: string | null, { aircraft_id, category }: OwnedAircraft): string => {
  const type = useAircraftCatalogue.getState().types?.find((each) => each.aircraft_id === aircraft_id);
  const required = type && categoryToRequiredRating(type.category, type.engine_count, type.size);
  return fill(t('cp_rating_fail_det'), { rating: rating ?? t('cp_none'), cat: required ?? category });
};

/**
 * Checks whether an employee or the player can take a seat in the aircraft. The player's journey there follows the server's
 * rules: the distance is in whole nautical miles, and the price can put the player into debt.
 */
const askAssignment = async (
  personIcao: string | null,
  aircraft: OwnedAircraft,
  isPlayer = false,
): Promise<CrewAssignmentCheckResult> => {
  const from = personIcao ?? aircraft.parked_icao;
  await loadAirports([from, aircraft.parked_icao]);
  const { [from]: here, [aircraft.parked_icao]: there } = useAirports.getState();
  const wayNm = here && there ? (isPlayer ? journeyNm : distanceNm)(here, there) : null;
  const { activeMission, phase: missionPhase } = useMissionStore.getState();
  const { aiActiveMissions: aiMissions, ...player } = usePlayerStore.getState();
  const balance = isPlayer ? Number.POSITIVE_INFINITY : player.balance;
  return canAssignEmployee(personIcao, aircraft, { activeMission, missionPhase, aiMissions, distanceNm: wayNm, balance });
};

const describeRefusal = (answer: CrewAssignmentCheckResult & { allowed: false }, name: string, icao: string | null): string => {
  const cost = formatNumber(answer.relocationCost ?? 0);
  switch (answer.reason) {
    case 'ON_AIR':
      return t('cp_assign_blocked_onair');
    case 'NOT_ARRIVED':
      return t('cp_assign_blocked_not_arrived');
    case 'GROUNDED':
      return t('cp_assign_blocked_grounded');
    case 'INSUFFICIENT_FUNDS':
      return fill(t('cp_assign_blocked_funds'), { name, cost });
    case 'LOCATION_MISMATCH':
      return fill(t('cp_assign_blocked_location'), { name, icao: msfsAirportCode(icao || '—') });
  }
};

const relocationSuffix = (answer: CrewAssignmentCheckResult): string =>
  answer.allowed && answer.relocationCost ? fill(t('cp_relocation_paid'), { cost: formatNumber(answer.relocationCost) }) : '';

const isUnmovable = (pilot: StaffRecord): boolean => {
  const { inFlight, departureInFlight } = usePendingCrewAssignStore.getState();
  const { activeMission, phase } = useMissionStore.getState();
  return inFlight !== null || departureInFlight || isEmployeeCrewLocked(pilot, activeMission, phase);
};

/**
 * Returns why the pilot can't leave the aircraft, or null. Leaving is allowed even if the aircraft is grounded or money is short.
 */
const refusesToVacate = async (pilot: StaffRecord, aircraft: OwnedAircraft): Promise<string | null> => {
  const icao = employeePositionIcao(pilot);
  const answer = await askAssignment(icao, aircraft);
  const isFree = answer.allowed || answer.reason === 'GROUNDED' || answer.reason === 'INSUFFICIENT_FUNDS';
  return isFree ? null : describeRefusal(answer, getEmpName(pilot) ?? '', icao);
};

/** Returns the aircraft in which the player sits or is about to sit, even if the server hasn't answered yet. */
const findSeat = (
  assigned: number | null,
  inFlight: CrewCommitRequest | null,
  requests: OpenRequests['requests'],
): number | null => {
  if (inFlight?.playerAircraftId !== undefined) return inFlight.playerAircraftId;
  const planned = requests.find(({ next }) => next?.kind === 'TAKE_SEAT')?.next;
  return planned?.kind === 'TAKE_SEAT' ? (findAircraftByServerId(planned.aircraft)?.id ?? null) : assigned;
};

export const usePlayerSeatAircraftId = (): number | null => {
  const assigned = usePlayerStore(({ assignedAircraftId }) => assignedAircraftId);
  const inFlight = usePendingCrewAssignStore((crews) => crews.inFlight);
  const requests = useOpenRequests((open) => open.requests);
  return findSeat(assigned, inFlight, requests);
};

const change = (aircraftId: number, slot: CockpitSeat, hiredId: number | null): void => {
  const { aircraft } = usePlayerStore.getState();
  const { employees } = useStaffStore.getState();
  useCrewDraft.setState(({ draft }) => ({ draft: putPilotInSeat(draft, employees, aircraft, { aircraftId, slot, hiredId }) }));
  closeStaffChooser();
};

export const assignPilot = async (pilot: StaffRecord, aircraft: OwnedAircraft, slot: CockpitSeat): Promise<void> => {
  const { aircraft: fleet, assignedAircraftId } = usePlayerStore.getState();
  const seat = findSeat(assignedAircraftId, usePendingCrewAssignStore.getState().inFlight, useOpenRequests.getState().requests);
  if (isUnmovable(pilot)) return showStaffAssignmentMessage(false, t('cp_assign_blocked_onair'), { lasting: true });
  if (!isRatingSufficient(pilot.current_rating, aircraft)) {
    return showStaffAssignmentMessage(false, describeMissingRating(pilot.current_rating, aircraft), { lasting: true });
  }
  if (slot === 'CAPTAIN' && seat === aircraft.id) return closeStaffChooser();
  // If the player is just leaving this seat, it isn't free until the server has answered.
  if (slot === 'CAPTAIN' && assignedAircraftId === aircraft.id) return showStaffAssignmentMessage(false, t('ans_missing'));

  const left = fleet.find(({ id }) => id === pilot.assigned_aircraft_id && id !== aircraft.id);
  const held = left && (await refusesToVacate(pilot, left));
  if (held) return showStaffAssignmentMessage(false, held);
  const name = getEmpName(pilot) ?? '';
  const icao = employeePositionIcao(pilot);
  const answer = await askAssignment(icao, aircraft);
  // Too little money is no obstacle yet: there might be enough when the dialog closes and the journey is paid.
  if (!answer.allowed && answer.reason !== 'INSUFFICIENT_FUNDS')
    return showStaffAssignmentMessage(false, describeRefusal(answer, name, icao));

  change(aircraft.id, slot, pilot.hired_id);
  const text = t(slot === 'CAPTAIN' ? 'cp_assigned_cpt_draft' : 'cp_assigned_fo_draft');
  showStaffAssignmentMessage(true, fill(text, { name, ac: aircraft.short_name }) + relocationSuffix(answer));
};

export const unassignPilot = async (pilot: StaffRecord, aircraft: OwnedAircraft, slot: CockpitSeat): Promise<void> => {
  if (isUnmovable(pilot)) return showStaffAssignmentMessage(false, t('cp_assign_blocked_onair'), { lasting: true });
  const held = await refusesToVacate(pilot, aircraft);
  if (held) return showStaffAssignmentMessage(false, held);
  change(aircraft.id, slot, null);
  showStaffAssignmentMessage(true, fill(t('cp_pilot_unassigned_draft'), { name: getEmpName(pilot) ?? '' }));
};

const currentDraft = (): CrewDraft => useCrewDraft.getState().draft;

/** Gives the player the captain's seat, and removes its current captain. The drafted crews are sent along with this change. */
const sitDown = async ({ id }: OwnedAircraft, readDraft = currentDraft): Promise<StepOutcome> => {
  // If the player has closed the dialog during the journey, the drafted crews might still be on their way to the server.
  await waitForCrewChange();
  const { employees } = useStaffStore.getState();
  const draft = readDraft();
  const { copilotHiredId } = getCrewInDraft(draft, employees, id);
  const entries = new Map(getAllCrewsInDraft(draft, employees)).set(id, { captainHiredId: null, copilotHiredId });
  const seated = await usePendingCrewAssignStore.getState().commit({ entries, playerAircraftId: id });
  if (seated.ok) return null;
  return seated.code === ANSWER_MISSING ? '' : t('cp_crew_batch_failed');
};

/** Lets the player travel to the aircraft, and then take the captain's seat. */
const travelTo = async (aircraft: OwnedAircraft, relocationCost: number): Promise<StepOutcome> => {
  if (!economyEnabled(useAuthorityStore.getState().status)) return '';
  const { currentAirportIcao, playerName: name } = usePlayerStore.getState();
  const { server_instance_id: instanceId, parked_icao } = aircraft;
  const next = instanceId ? ({ kind: 'TAKE_SEAT', aircraft: instanceId } as const) : null;
  return settle<Journey, StepOutcome>(window.v1API.travel(currentAirportIcao, parked_icao, null, next), {
    done: (data, { requestId = '', next: planned }) => {
      applyServerAnswer(data);
      // `planned` is missing when the player has chosen another seat during the journey.
      if (next && !planned) return '';
      return carryOutNextStep(requestId, () => sitDown(aircraft));
    },
    refused: () => fill(t('cp_assign_blocked_funds'), { name, cost: formatNumber(relocationCost) }),
    unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? '' : t('ans_not_now')),
  });
};

/** Returns why the player can't take the seat, or else what the journey there costs. */
const askForSeat = async (aircraft: OwnedAircraft): Promise<string | (CrewAssignmentCheckResult & { allowed: true })> => {
  const { currentAirportIcao: icao, playerName } = usePlayerStore.getState();
  // Without this wait, the player might pay for a journey to a seat that they don't get.
  await waitForCrewChange();
  const obstacle = findSeatObstacle(useMissionStore.getState());
  if (obstacle) return t(obstacle);
  const answer = await askAssignment(icao, aircraft, true);
  return answer.allowed ? answer : describeRefusal(answer, playerName, icao);
};

/**
 * Gives the player the captain's seat without waiting until the dialog closes. If the aircraft is at another airport, the player
 * first travels there.
 */
export const seatPlayerAsCaptain = async (aircraft: OwnedAircraft): Promise<void> => {
  const rating = findPlayerLicenceRating(usePlayerStore.getState().pilotRatingIndex);
  if (!isRatingSufficient(rating, aircraft))
    return showStaffAssignmentMessage(false, describeMissingRating(rating, aircraft), { lasting: true });
  const answer = await askForSeat(aircraft);
  if (typeof answer === 'string') return showStaffAssignmentMessage(false, answer);
  const isAway = aircraft.parked_icao !== usePlayerStore.getState().currentAirportIcao;
  const cost = isAway && answer.relocationCost;
  const { employees } = useStaffStore.getState();
  const { captainHiredId } = getCrewInDraft(currentDraft(), employees, aircraft.id);
  const captain = employees.find(({ hired_id }) => hired_id === captainHiredId);
  const reason = await (cost ? travelTo(aircraft, cost) : sitDown(aircraft));
  if (reason) showStaffAssignmentMessage(false, reason);
  if (reason !== null) return;
  change(aircraft.id, 'CAPTAIN', null);
  const seated = fill(t('cp_pilot_assigned_my_ac'), { name: aircraft.short_name }) + relocationSuffix(answer);
  showStaffAssignmentMessage(
    true,
    captain ? `${seated} ${fill(t('cp_pilot_unassigned'), { name: getEmpName(captain) ?? '' })}` : seated,
  );
};

/**
 * Gives the player the captain's seat of the aircraft whose id on the server is `instanceId`. Null means that the player leaves
 * their current seat. To be called after a late answer, such as the one about the player's journey to the aircraft.
 */
export const seatPlayerAfterLateAnswer = async (instanceId: string | null): Promise<StepOutcome> => {
  // If the player has chosen another seat meanwhile, the planned seat no longer counts.
  if (usePendingCrewAssignStore.getState().inFlight?.playerAircraftId !== undefined) return null;
  const aircraft = findAircraftByServerId(instanceId);
  // If the aircraft no longer belongs to the company, there is no seat to take.
  if (!aircraft && instanceId) return null;
  if (!aircraft) return (await persistUserAircraft(null)) ? null : t('cp_crew_batch_failed');
  const answer = await askForSeat(aircraft);
  if (typeof answer === 'string') return answer;
  // The player must not pay for a journey that they haven't asked for. So the aircraft must be at the player's airport.
  const { currentAirportIcao: icao, playerName } = usePlayerStore.getState();
  const isAway = answer.relocationCost && aircraft.parked_icao !== icao;
  if (isAway) return describeRefusal({ allowed: false, reason: 'LOCATION_MISMATCH' }, playerName, icao);
  // The drafted crews aren't sent along, because the player might still be changing them.
  return sitDown(aircraft, () => new Map());
};

export const leaveCaptainSeat = async (aircraft: OwnedAircraft): Promise<void> => {
  // The player's request to take this seat might still be under way.
  await waitForCrewChange();
  const obstacle = findSeatObstacle(useMissionStore.getState());
  if (obstacle) return showStaffAssignmentMessage(false, t(obstacle));
  const { ok } = await usePendingCrewAssignStore.getState().commit({ entries: new Map(), playerAircraftId: null });
  if (!ok) return showStaffAssignmentMessage(false, t('cp_crew_batch_failed'));
  closeStaffChooser();
  showStaffAssignmentMessage(true, fill(t('cp_pilot_unassigned_ac'), { name: aircraft.short_name }));
};

/** Returns a function that calls `isAircraftOnAir` with the player's current mission. */
export const useIsAircraftOnAir = () => {
  const { activeMission, phase } = useMissionPhase();
  return (aircraft: OwnedAircraft): boolean => isAircraftOnAir(aircraft, activeMission, phase);
};
