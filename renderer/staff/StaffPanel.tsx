import { useMemo } from 'react';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { weeklyPayroll } from '../../rules/staff/salaries.ts';
import type { StaffRecord } from '../state/employeeRowConversion.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { LongList } from '../widgets/LongList.tsx';
import { StaffCard } from './StaffCard.tsx';
import { chooseStaffOrder, toggleRoleFilter, useStaffScreenState } from './staffScreenState.ts';
import { SORT_KEYS, sortStaff } from './staffSorting.ts';

/** The labels of the tabs that choose a role, in the order of the tabs. */
const roles = {
  ALL: 'stf_filter_all',
  PILOT: 'stf_filter_pilot',
  MECHANIC: 'stf_filter_mech',
  DISPATCHER: 'stf_filter_disp',
  HR: 'stf_filter_hr',
} as const satisfies Readonly<Record<EmployeeRole | 'ALL', TextKey>>;

const Roles = () => {
  const employees = useStaffStore((staff) => staff.employees);
  const roleFilter = useStaffScreenState((view) => view.roleFilter);
  return (
    <div className="tabs" role="tablist">
      {(Object.keys(roles) as (keyof typeof roles)[]).map((role) => (
        <button key={role} type="button" role="tab" aria-selected={role === roleFilter} onClick={() => toggleRoleFilter(role)}>
          {t(roles[role])} <small>{employees.filter((each) => role === 'ALL' || each.role === role).length}</small>
        </button>
      ))}
    </div>
  );
};

const Order = () => {
  const { sortBy, sortDir } = useStaffScreenState();
  return (
    <div className="order">
      {SORT_KEYS.map((key) => (
        <button key={key} type="button" aria-pressed={key === sortBy} onClick={() => chooseStaffOrder(key)}>
          {t(`stf_sort_${key}`)} {key === sortBy && (sortDir === 'asc' ? '▲' : '▼')}
        </button>
      ))}
    </div>
  );
};

const People = ({ shown }: { readonly shown: readonly StaffRecord[] }) => (
  <ul>
    <LongList rows={shown}>
      {(employee) => <StaffCard key={`${employee.employee_id} ${employee.hired_id}`} employee={employee} />}
    </LongList>
  </ul>
);

/** Shows the list of employees, with the player's choice of role and order. */
export const StaffPanel = () => {
  const employees = useStaffStore((staff) => staff.employees);
  const manuals = usePlayerStore((player) => player.trainingManual);
  const { roleFilter, sortBy, sortDir } = useStaffScreenState();
  const shown = useMemo(() => {
    const chosen = employees.filter(({ role }) => roleFilter === 'ALL' || role === roleFilter);
    return sortStaff(chosen, { sortBy, sortDir, manuals });
  }, [employees, roleFilter, sortBy, sortDir, manuals]);
  const pay = weeklyPayroll(employees);
  return (
    <section className="room-panel staff-panel panel">
      <header>
        <div className="head">
          <h1>{t('stf_title')}</h1>
          <p>
            {fill(t('stf_header_total'), { n: employees.length })} · <b>${(pay / 1000).toFixed(1)}k</b>
            {t('stf_per_week')}
          </p>
        </div>
        <Roles />
        <Order />
      </header>
      {/* The key changes with the role and the order, so that a new list starts at the top. */}
      <People key={`${roleFilter} ${sortBy} ${sortDir}`} shown={shown} />
    </section>
  );
};
