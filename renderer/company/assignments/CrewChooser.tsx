import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { journeyNm } from '../../../rules/airports/travel.ts';
import { calculateRelocationCost } from '../../../rules/fleet/ferry.ts';
import type { CockpitSeat } from '../../../rules/records/staff.ts';
import { findPilotAircraftInDraft, pilotSlotCandidates } from '../../../rules/staff/crewChangeDrafts.ts';
import { tierStars } from '../../looks/employeeGradeColours.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAircraftTypes, useAirport } from '../../state/referenceData.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { fill, t } from '../../texts/texts.ts';
import { LongList } from '../../widgets/LongList.tsx';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { useCrewDraft } from './crewDraft.ts';
import { EmployeePortrait } from './EmployeePortrait.tsx';
import { GradeDot } from './GradeDot.tsx';
import {
  assignPilot,
  describeMissingRating,
  findPlayerLicenceRating,
  findSeatObstacle,
  isRatingSufficient,
  leaveCaptainSeat,
  seatPlayerAsCaptain,
  unassignPilot,
  useIsAircraftOnAir,
  usePlayerSeatAircraftId,
} from './pilotSeatAssignment.ts';
import { StaffChooser } from './StaffChooser.tsx';

/** Shows the player's journey to an aircraft at another airport. The price is red if it would put the player into debt. */
const WayThere = ({ icao }: { readonly icao: string }) => {
  const { currentAirportIcao, balance } = usePlayerStore();
  const [here, there] = [useAirport(currentAirportIcao), useAirport(icao)];
  if (icao === currentAirportIcao || !here || !there) return null;
  const cost = calculateRelocationCost(journeyNm(here, there));
  return (
    <small>
      → {msfsAirportCode(icao)} · <span className={cost > balance ? 'error' : ''}>−${formatNumber(cost)}</span>
    </small>
  );
};

const Myself = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const name = usePlayerStore(({ playerName }) => playerName);
  const rating = findPlayerLicenceRating(usePlayerStore(({ pilotRatingIndex }) => pilotRatingIndex));
  const obstacle = useMissionStore(findSeatObstacle);
  const isMine = usePlayerSeatAircraftId() === aircraft.id;
  const isUnrated = !isRatingSufficient(rating, aircraft);
  if (obstacle || (!isMine && isUnrated)) {
    return (
      <button type="button" disabled>
        <span>
          👤 {name}
          <small>{obstacle ? t(obstacle) : `${t('cp_rating_fail_lbl')} (${describeMissingRating(rating, aircraft)})`}</small>
        </span>
      </button>
    );
  }
  if (isMine) {
    return (
      <button type="button" className="chosen" onClick={() => void leaveCaptainSeat(aircraft)}>
        <span>
          ✓ {name} <small>{t('cp_me_unassign')}</small>
        </span>
      </button>
    );
  }
  return (
    <ServerButton onClick={() => void seatPlayerAsCaptain(aircraft)}>
      <span>
        👤 {name}
        <WayThere icao={aircraft.parked_icao} />
      </span>
    </ServerButton>
  );
};

interface PlaceProps {
  readonly aircraft: OwnedAircraft;
  readonly slot: CockpitSeat;
  readonly holder: StaffRecord | undefined;
}

const Candidate = ({ pilot, aircraft, slot, holder }: PlaceProps & { readonly pilot: StaffRecord }) => {
  const fleet = usePlayerStore((player) => player.aircraft);
  const draft = useCrewDraft((desk) => desk.draft);
  const isOnAir = useIsAircraftOnAir();
  const isHolder = pilot.hired_id === holder?.hired_id;
  const flown = fleet.find(({ id }) => id === pilot.assigned_aircraft_id);
  const seat = findPilotAircraftInDraft(draft, pilot);
  const seatedIn = fleet.find(({ id }) => id === seat);
  const isFlying = !isHolder && flown !== undefined && isOnAir(flown);
  const note = isFlying
    ? `${t('cp_pilot_flying')} ${flown.short_name || '?'}`
    : `${pilot.current_rating ?? '—'} · Lv.${pilot.current_level}`;
  const elsewhere = !isFlying && !isHolder && seatedIn && fill(t('cp_pilot_reassign'), { ac: seatedIn.short_name });
  return (
    <button
      type="button"
      disabled={isFlying}
      className={isHolder ? 'chosen' : ''}
      onClick={() => void (isHolder ? unassignPilot : assignPilot)(pilot, aircraft, slot)}
    >
      <EmployeePortrait employee={pilot} />
      <GradeDot employee={pilot} />
      <span>
        {getEmpName(pilot)} {tierStars(pilot.enhancement_tier)}
        <small>{note}</small>
        {/* Removes the separating dot at the beginning, because no other text stands before it on this line. */}
        {elsewhere && <small>{(elsewhere + t('cp_pilot_already_assigned')).replace(/^[ ·]+/, '')}</small>}
      </span>
      {isHolder && <em>{t('cp_check_unassign')}</em>}
    </button>
  );
};

/** Shows the people who can take a pilot's seat, and those who lack the rating for it. */
export const CrewChooser = ({ aircraft, slot, holder, seat }: PlaceProps & { readonly seat: string }) => {
  const employees = useStaffStore((staff) => staff.employees);
  const types = useAircraftTypes();
  const pilots = employees.filter(({ role }) => role === 'PILOT');
  const candidates = pilotSlotCandidates(pilots, holder?.hired_id ?? null, aircraft.aircraft_id, types);
  const unrated = pilots.filter((pilot) => !candidates.includes(pilot));
  const section = t(slot === 'CAPTAIN' ? 'cp_section_ai_cpt' : 'cp_section_ai_fo');
  return (
    <StaffChooser seat={seat} label={section}>
      {slot === 'CAPTAIN' && (
        <>
          <h4>{t('cp_section_self')}</h4>
          <Myself aircraft={aircraft} />
        </>
      )}
      <h4>{section}</h4>
      {candidates.length === 0 && <p className="hint">{t('cp_no_pilot')}</p>}
      <LongList rows={candidates}>
        {(pilot) => <Candidate key={pilot.hired_id} pilot={pilot} aircraft={aircraft} slot={slot} holder={holder} />}
      </LongList>
      {unrated.length > 0 && <h4 className="error">{t('cp_rating_fail_lbl')}</h4>}
      <LongList rows={unrated}>
        {(pilot) => (
          <button key={pilot.hired_id} type="button" disabled>
            <EmployeePortrait employee={pilot} />
            <GradeDot employee={pilot} />
            <span>
              {getEmpName(pilot)}
              <small>{describeMissingRating(pilot.current_rating, aircraft)}</small>
            </span>
          </button>
        )}
      </LongList>
    </StaffChooser>
  );
};
