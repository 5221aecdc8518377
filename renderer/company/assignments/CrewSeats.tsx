import { memo, useMemo } from 'react';
import type { CockpitSeat } from '../../../rules/records/staff.ts';
import { isAircraftCrewLocked, isAircraftOnAir } from '../../../rules/staff/aircraftAndCrewAvailability.ts';
import { crewSeatKeys, getCrewInDraft } from '../../../rules/staff/crewChangeDrafts.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useMissionPhase } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName, getSkillName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { LabelledGroup } from '../../widgets/LabelledGroup.tsx';
import { LongList } from '../../widgets/LongList.tsx';
import { toggleStaffChooser, useAssignmentDialog } from './assignments.ts';
import { CrewChooser } from './CrewChooser.tsx';
import { useCrewDraft } from './crewDraft.ts';
import { EmployeePortrait } from './EmployeePortrait.tsx';
import { usePlayerSeatAircraftId } from './pilotSeatAssignment.ts';
import { RefusedCrewChanges } from './RefusedCrewChanges.tsx';

const Pilot = ({ pilot }: { readonly pilot: StaffRecord }) => {
  const skills = pilot.skills.filter(({ slot }) => slot > 0).map(getSkillName);
  return (
    <>
      <EmployeePortrait employee={pilot} />
      <span>
        <strong>{getEmpName(pilot)}</strong>
        <small>
          {pilot.current_rating ?? '—'} · Lv.{pilot.current_level}
        </small>
        <small title={skills.join(' · ')}>{skills.join(' · ')}</small>
      </span>
    </>
  );
};

const Myself = () => (
  <>
    <i className="face" aria-hidden>
      👤
    </i>
    <span>
      <strong>{usePlayerStore(({ playerName }) => playerName)}</strong>
      <small>{t('cp_me_direct')}</small>
    </span>
  </>
);

interface SeatProps {
  readonly aircraft: OwnedAircraft;
  readonly slot: CockpitSeat;
  readonly isLocked: boolean;
}

const Seat = ({ aircraft, slot, isLocked }: SeatProps) => {
  const seat = `${slot} ${aircraft.id}`;
  const isOpen = useAssignmentDialog(({ openSeat }) => openSeat === seat);
  const employees = useStaffStore((staff) => staff.employees);
  const draft = useCrewDraft((desk) => desk.draft);
  const isPlayers = usePlayerSeatAircraftId() === aircraft.id && slot === 'CAPTAIN';
  const holderId = getCrewInDraft(draft, employees, aircraft.id)[crewSeatKeys[slot]];
  const holder = useMemo(() => employees.find(({ hired_id }) => hired_id === holderId), [employees, holderId]);
  const isFree = !isPlayers && !holder;
  const label = t(slot === 'CAPTAIN' ? 'cp_cpt_slot' : 'cp_fo_slot');
  return (
    <LabelledGroup name={`${aircraft.name} ${aircraft.registration ?? ''} ${label}`} className="seat">
      <small>{label}</small>
      <button
        type="button"
        data-seat={seat}
        className={isFree ? 'free' : ''}
        aria-expanded={isOpen}
        disabled={isLocked}
        onClick={({ currentTarget }) => toggleStaffChooser(seat, currentTarget)}
      >
        {isFree && t('cp_assign_empty')}
        {isPlayers && <Myself />}
        {!isPlayers && holder && <Pilot pilot={holder} />}
      </button>
      {isOpen && !isLocked && <CrewChooser aircraft={aircraft} slot={slot} seat={seat} holder={isPlayers ? undefined : holder} />}
    </LabelledGroup>
  );
};

const Aircraft = memo(({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const { activeMission, phase } = useMissionPhase();
  const isOnAir = isAircraftOnAir(aircraft, activeMission, phase);
  const isLocked = isOnAir || isAircraftCrewLocked(aircraft.id, activeMission, phase);
  return (
    <li>
      {aircraft.image ? <img src={aircraft.image} alt="" /> : <i aria-hidden>✈️</i>}
      <div className="which">
        <strong>{aircraft.name}</strong>
        <small>
          {aircraft.category}
          {aircraft.crew_required >= 2 && ` · ${t('cp_crew2')}`}
        </small>
        <small>{aircraft.registration ?? '—'}</small>
        {isLocked && <small className="flying">✈ {t(isOnAir ? 'hgr_airspace_flying' : 'hgr_status_mission')}</small>}
      </div>
      <Seat aircraft={aircraft} slot="CAPTAIN" isLocked={isLocked} />
      <Seat aircraft={aircraft} slot="COPILOT" isLocked={isLocked} />
    </li>
  );
});

export const CrewSeats = () => {
  const fleet = usePlayerStore(({ aircraft }) => aircraft);
  return (
    <>
      <RefusedCrewChanges />
      {fleet.length === 0 && <p className="hint">{t('cp_no_aircraft_crew')}</p>}
      <ul className="crews">
        <LongList rows={fleet}>{(aircraft) => <Aircraft key={aircraft.id} aircraft={aircraft} />}</LongList>
      </ul>
    </>
  );
};
