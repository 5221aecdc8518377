import { hubStaffSeatCount } from '../../../rules/company/hubStaffSeats.ts';
import { GRADE_COLOR } from '../../looks/employeeGradeColours.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { getEmpName, getSkillName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { LabelledGroup } from '../../widgets/LabelledGroup.tsx';
import { toggleStaffChooser, useAssignmentDialog } from './assignments.ts';
import { EmployeePortrait } from './EmployeePortrait.tsx';
import { HubStaffChooser } from './HubStaffChooser.tsx';
import { type GroundRole, unassignFromHub, useHubStaff, usePendingHubStaffMoves } from './hubSeatAssignment.ts';

interface SeatProps {
  readonly job: GroundRole;
  readonly index: number;
  readonly holder: StaffRecord | null;
  readonly label: string;
  /** Whether the label is invisible, and only read aloud by screen readers. */
  readonly isUnlabelled?: boolean;
}

const Seat = ({ job, index, holder, label, isUnlabelled = false }: SeatProps) => {
  const seat = `${job} ${index}`;
  const isOpen = useAssignmentDialog(({ openSeat }) => openSeat === seat);
  const isBusy = usePendingHubStaffMoves((moves) => moves.isBusy);
  const skills = holder?.skills.filter(({ slot }) => slot > 0).map(getSkillName) ?? [];
  const choose = {
    type: 'button',
    'data-seat': seat,
    'aria-expanded': isOpen,
    onClick: ({ currentTarget }: React.MouseEvent<HTMLElement>) => toggleStaffChooser(seat, currentTarget),
  } as const;
  return (
    <li>
      <LabelledGroup name={label} className="seat">
        {!isUnlabelled && <small>{label}</small>}
        {holder ? (
          <div className="filled">
            <EmployeePortrait employee={holder} />
            <span>
              <strong>{getEmpName(holder)}</strong>
              <small>
                <b style={{ color: GRADE_COLOR[holder.grade] }}>{holder.grade}</b> Lv.{holder.current_level}
              </small>
              <small title={skills.join(' · ')}>{skills.join(' · ')}</small>
            </span>
            <button {...choose}>{t('cp_change')}</button>
            <button type="button" aria-disabled={isBusy} onClick={() => void unassignFromHub(holder)}>
              {t('cp_unassign')}
            </button>
          </div>
        ) : (
          <button {...choose} className="free">
            {t('cp_assign_empty')}
          </button>
        )}
        {isOpen && <HubStaffChooser job={job} index={index} holder={holder} seat={seat} />}
      </LabelledGroup>
    </li>
  );
};

export const HubSeats = () => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const { mechanics, dispatcher, hrSeats } = useHubStaff();
  if (!hub) return <p className="hint">{t('cp_hub_first')}</p>;
  const clerkSeats = hrSeats.slice(0, hubStaffSeatCount('HR', officeLevel));
  const mechanicSeats = Array.from(
    { length: hubStaffSeatCount('MECHANIC', officeLevel) },
    (_, index) => mechanics[index] ?? null,
  );
  return (
    <>
      <h3>{t('cp_section_office')}</h3>
      <ul className="desks">
        <Seat job="DISPATCHER" index={0} holder={dispatcher} label={t('cp_role_dispatcher')} />
        {clerkSeats.map((holder, index) => (
          <Seat
            // biome-ignore lint/suspicious/noArrayIndexKey: a seat has no id except its number
            key={index}
            index={index}
            holder={holder}
            job="HR"
            label={clerkSeats.length > 1 ? `${t('cp_role_hr')} ${index + 1}` : t('cp_role_hr')}
          />
        ))}
      </ul>
      <h3>
        {t('cp_section_mechanic')} ({mechanics.length}/{mechanicSeats.length})
      </h3>
      <ul className="desks">
        {mechanicSeats.map((holder, index) => (
          <Seat
            // biome-ignore lint/suspicious/noArrayIndexKey: a seat has no id except its number
            key={index}
            index={index}
            holder={holder}
            job="MECHANIC"
            label={`${t('cp_role_mechanic')} ${index + 1}`}
            isUnlabelled
          />
        ))}
      </ul>
    </>
  );
};
