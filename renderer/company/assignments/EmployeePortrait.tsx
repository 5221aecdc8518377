import { useState } from 'react';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { GradeDot } from './GradeDot.tsx';
import { getStaffPortrait } from './portraits.ts';

/** Shows an employee's head and shoulders, or the grade when there is no picture. */
export const EmployeePortrait = ({ employee }: { readonly employee: StaffRecord }) => {
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed || (employee.role === 'PILOT' && !employee.image_file)) {
    return (
      <i className="face">
        <GradeDot employee={employee} />
      </i>
    );
  }
  return <img className="face" src={getStaffPortrait(employee)} alt="" onError={() => setHasFailed(true)} />;
};
