import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { tierStars } from '../../looks/employeeGradeColours.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { LongList } from '../../widgets/LongList.tsx';
import { closeStaffChooser } from './assignments.ts';
import { EmployeePortrait } from './EmployeePortrait.tsx';
import { GradeDot } from './GradeDot.tsx';
import { assignToHub, type GroundRole, unassignFromHub, useHubStaff, usePendingHubStaffMoves } from './hubSeatAssignment.ts';
import { StaffChooser } from './StaffChooser.tsx';

const roleName = { MECHANIC: 'cp_role_mechanic', DISPATCHER: 'cp_role_dispatcher', HR: 'cp_role_hr' } as const;

interface Props {
  readonly job: GroundRole;
  readonly index: number;
  readonly holder: StaffRecord | null;
  readonly seat: string;
}

const Candidate = ({ employee, job, index, holder }: Omit<Props, 'seat'> & { readonly employee: StaffRecord }) => {
  const isBusy = usePendingHubStaffMoves((moves) => moves.isBusy);
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const isHolder = employee.hired_id === holder?.hired_id;
  const from = employee.assigned_icao;
  const isElsewhere = from !== null && from !== hub;
  return (
    <button
      type="button"
      aria-disabled={isBusy}
      className={isHolder ? 'chosen' : ''}
      onClick={() => void (isHolder ? unassignFromHub(employee) : assignToHub(employee, job, index))}
    >
      <EmployeePortrait employee={employee} />
      <GradeDot employee={employee} />
      <span>
        {getEmpName(employee)} {tierStars(employee.enhancement_tier)} {isHolder && <small>{t('cp_current_badge')}</small>}
        <small>
          {isElsewhere
            ? `${msfsAirportCode(from)} → ${msfsAirportCode(hub)} ${t('cp_reassign')}`
            : `${t(roleName[job])} · Lv.${employee.current_level}`}
        </small>
      </span>
      <em>{t(isHolder ? 'cp_unassign' : 'cp_select_btn')}</em>
    </button>
  );
};

export const HubStaffChooser = ({ job, index, holder, seat }: Props) => {
  const { employees } = useHubStaff();
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const ofRole = employees.filter((employee) => employee.role === job);
  const here = ofRole.filter(({ assigned_icao }) => !assigned_icao || assigned_icao === hub);
  const elsewhere = ofRole.filter((employee) => !here.includes(employee));
  const title = t(roleName[job]) + t('cp_popup_role_suffix') + msfsAirportCode(hub);
  const list = (people: readonly StaffRecord[]) => (
    <LongList rows={people}>
      {(employee) => <Candidate key={employee.hired_id} employee={employee} job={job} index={index} holder={holder} />}
    </LongList>
  );
  return (
    <StaffChooser seat={seat} label={title}>
      <header>
        <h4>{title}</h4>
        <CloseButton onClick={closeStaffChooser} />
      </header>
      {ofRole.length === 0 && <p className="hint">{t('cp_no_available')}</p>}
      {list(here)}
      {elsewhere.length > 0 && <h4>{t('cp_elsewhere_div')}</h4>}
      {list(elsewhere)}
    </StaffChooser>
  );
};
