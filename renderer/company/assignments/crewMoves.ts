/** What the player may do with the seats of his aircraft: the pilots' in the draft, his own at once. */
import { msfsAirportCode } from '../../../rules/airports/airportCode.ts';
import { haversineNm } from '../../../rules/flight/greatCircle.ts';
import { type AssignmentResult, canAssignEmployee, employeePositionIcao } from '../../../rules/missions/eligibility.ts';
import { type PilotSlot, pilotRatings } from '../../../rules/records/staff.ts';
import { canPilotFlyOwnedAircraft, completeDraft, draftedCrew, seatPilot } from '../../../rules/staff/crewPlacement.ts';
import { isAircraftOnAir, isEmployeeCrewLocked } from '../../../rules/staff/crewStatus.ts';
import { ANSWER_MISSING, usePendingCrewAssignStore } from '../../state/crewCommit.ts';
import type { StaffRecord } from '../../state/employeeRecord.ts';
import { useMissionPhase, useMissionStore } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports, useCatalogue } from '../../state/referenceData.ts';
import { doneOrReason, takeOver } from '../../state/serverAnswers.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { grouped } from '../../texts/amounts.ts';
import { getEmpName } from '../../texts/recordTexts.ts';
import { fill, t } from '../../texts/texts.ts';
import { closeChooser, reply } from './assignments.ts';
import { useCrewDraft, waitForCommit } from './crewDraft.ts';

/** He can't change his seat between the acceptance of a mission and its end. */
export const isPlayerBusy = ({
  activeMission,
  phase,
}: Pick<ReturnType<typeof useMissionStore.getState>, 'activeMission' | 'phase'>) =>
  activeMission !== null && phase !== 'COMPLETED' && !(activeMission.isCheckRide && phase === 'IDLE');

export const playerRating = (index: number) => pilotRatings[index] ?? 'Single';

export const canFly = (rating: string | null, { aircraft_id }: OwnedAircraft): boolean =>
  canPilotFlyOwnedAircraft(rating, aircraft_id, useCatalogue.getState().types ?? []);

export const describeRating = (rating: string | null, { category }: Pick<OwnedAircraft, 'category'>): string =>
  fill(t('cp_rating_fail_det'), { rating: rating ?? t('cp_none'), cat: category });

const askAssignment = async (personIcao: string | null, aircraft: OwnedAircraft): Promise<AssignmentResult> => {
  const from = personIcao ?? aircraft.parked_icao;
  await loadAirports([from, aircraft.parked_icao]);
  const { [from]: here, [aircraft.parked_icao]: there } = useAirports.getState();
  const distanceNm = here && there ? haversineNm(here.lat, here.lon, there.lat, there.lon) : null;
  const { activeMission, phase: missionPhase } = useMissionStore.getState();
  const { aiActiveMissions: aiMissions, balance } = usePlayerStore.getState();
  return canAssignEmployee(personIcao, aircraft, { activeMission, missionPhase, aiMissions, distanceNm, balance });
};

const describeRefusal = (answer: AssignmentResult & { allowed: false }, name: string, icao: string | null): string => {
  const cost = grouped(answer.relocationCost ?? 0);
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

const relocationSuffix = (answer: AssignmentResult): string =>
  answer.allowed && answer.relocationCost ? fill(t('cp_relocation_paid'), { cost: grouped(answer.relocationCost) }) : '';

const isUnmovable = (pilot: StaffRecord): boolean => {
  const { inFlight, departureInFlight } = usePendingCrewAssignStore.getState();
  const { activeMission, phase } = useMissionStore.getState();
  return inFlight !== null || departureInFlight || isEmployeeCrewLocked(pilot, activeMission, phase);
};

/** An aircraft that never flies again may be left all the same. */
const refusesToVacate = async (pilot: StaffRecord, aircraft: OwnedAircraft): Promise<string | null> => {
  const icao = employeePositionIcao(pilot);
  const answer = await askAssignment(icao, aircraft);
  const isFree = answer.allowed || answer.reason === 'GROUNDED' || answer.reason === 'INSUFFICIENT_FUNDS';
  return isFree ? null : describeRefusal(answer, getEmpName(pilot) ?? '', icao);
};

const change = (aircraftId: number, slot: PilotSlot, hiredId: number | null): void => {
  const { aircraft } = usePlayerStore.getState();
  const { employees } = useStaffStore.getState();
  useCrewDraft.setState(({ draft }) => ({ draft: seatPilot(draft, employees, aircraft, { aircraftId, slot, hiredId }) }));
  closeChooser();
};

export const assignPilot = async (pilot: StaffRecord, aircraft: OwnedAircraft, slot: PilotSlot): Promise<void> => {
  const { aircraft: fleet, assignedAircraftId } = usePlayerStore.getState();
  if (isUnmovable(pilot)) return reply(false, t('cp_assign_blocked_onair'), { lasting: true });
  if (!canFly(pilot.current_rating, aircraft)) {
    return reply(false, describeRating(pilot.current_rating, aircraft), { lasting: true });
  }
  if (slot === 'CAPTAIN' && assignedAircraftId === aircraft.id) return closeChooser();

  const left = fleet.find(({ id }) => id === pilot.assigned_aircraft_id && id !== aircraft.id);
  const held = left && (await refusesToVacate(pilot, left));
  if (held) return reply(false, held);
  const name = getEmpName(pilot) ?? '';
  const icao = employeePositionIcao(pilot);
  const answer = await askAssignment(icao, aircraft);
  // Who is short of money now may have it when the dialog closes.
  if (!answer.allowed && answer.reason !== 'INSUFFICIENT_FUNDS') return reply(false, describeRefusal(answer, name, icao));

  change(aircraft.id, slot, pilot.hired_id);
  const text = t(slot === 'CAPTAIN' ? 'cp_assigned_cpt_draft' : 'cp_assigned_fo_draft');
  reply(true, fill(text, { name, ac: aircraft.short_name }) + relocationSuffix(answer));
};

export const unassignPilot = async (pilot: StaffRecord, aircraft: OwnedAircraft, slot: PilotSlot): Promise<void> => {
  if (isUnmovable(pilot)) return reply(false, t('cp_assign_blocked_onair'), { lasting: true });
  const held = await refusesToVacate(pilot, aircraft);
  if (held) return reply(false, held);
  change(aircraft.id, slot, null);
  reply(true, fill(t('cp_pilot_unassigned_draft'), { name: getEmpName(pilot) ?? '' }));
};

/** False when he stays where he is. */
const travelTo = async ({ parked_icao }: OwnedAircraft, relocationCost: number): Promise<boolean> => {
  if (!economyEnabled(useAuthorityStore.getState().status)) return false;
  const { currentAirportIcao, playerName: name } = usePlayerStore.getState();
  const journey = window.v1API.travel(currentAirportIcao, parked_icao, null);
  const tooDear = () => fill(t('cp_assign_blocked_funds'), { name, cost: grouped(relocationCost) });
  const reason = await doneOrReason(journey, takeOver, tooDear);
  if (reason) reply(false, reason);
  return reason === null;
};

/** The player sits down himself, at once. */
export const becomeCaptain = async (aircraft: OwnedAircraft): Promise<void> => {
  const { pilotRatingIndex, currentAirportIcao: icao, playerName } = usePlayerStore.getState();
  const rating = playerRating(pilotRatingIndex);
  if (!canFly(rating, aircraft)) return reply(false, describeRating(rating, aircraft), { lasting: true });
  // He would pay the journey for a seat that he doesn't get.
  await waitForCommit();
  if (isPlayerBusy(useMissionStore.getState())) return reply(false, t('cp_assign_blocked_onair'));
  const answer = await askAssignment(icao, aircraft);
  if (!answer.allowed) return reply(false, describeRefusal(answer, playerName, icao));
  if (answer.relocationCost && aircraft.parked_icao !== icao && !(await travelTo(aircraft, answer.relocationCost))) return;

  // During the journey he may have closed the dialog, and sent his draft.
  await waitForCommit();
  const { employees } = useStaffStore.getState();
  const { draft } = useCrewDraft.getState();
  const { copilotHiredId } = draftedCrew(draft, employees, aircraft.id);
  const entries = new Map(completeDraft(draft, employees)).set(aircraft.id, { captainHiredId: null, copilotHiredId });
  const seated = await usePendingCrewAssignStore.getState().commit({ entries, playerAircraftId: aircraft.id });
  if (!seated.ok) {
    if (seated.code !== ANSWER_MISSING) reply(false, t('cp_crew_batch_failed'));
    return;
  }
  change(aircraft.id, 'CAPTAIN', null);
  reply(true, fill(t('cp_pilot_assigned_my_ac'), { name: aircraft.short_name }) + relocationSuffix(answer));
};

export const stepDown = async (aircraft: OwnedAircraft): Promise<void> => {
  if (isPlayerBusy(useMissionStore.getState())) return reply(false, t('cp_assign_blocked_onair'));
  const { ok } = await usePendingCrewAssignStore.getState().commit({ entries: new Map(), playerAircraftId: null });
  if (!ok) return reply(false, t('cp_crew_batch_failed'));
  closeChooser();
  reply(true, fill(t('cp_pilot_unassigned_ac'), { name: aircraft.short_name }));
};

/** Where the player sits, or is just sitting down. */
export const usePlayerSeat = (): number | null => {
  const assigned = usePlayerStore(({ assignedAircraftId }) => assignedAircraftId);
  const wished = usePendingCrewAssignStore(({ inFlight }) => inFlight?.playerAircraftId);
  return wished === undefined ? assigned : wished;
};

/** In the air, whoever flies it. */
export const useIsOnAir = () => {
  const { activeMission, phase } = useMissionPhase();
  return (aircraft: OwnedAircraft): boolean => isAircraftOnAir(aircraft, activeMission, phase);
};
