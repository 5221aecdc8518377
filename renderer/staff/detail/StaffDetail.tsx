import { useEffect, useState } from 'react';
import { GradeBadge } from '../../characters/GradeBadge.tsx';
import { IdleCharacterPortrait } from '../../characters/IdleCharacterPortrait.tsx';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import '../../characters/namePlate.css';
import { charImgSrc, ROLE_ICON, roleName } from '../../looks/staffLook.ts';
import { rememberFocus } from '../../widgets/rememberFocus.ts';
import { EnhancementModal } from '../promotion/PromotionAndSkillSwapDialog.tsx';
import { setSelectedEmployee } from '../staffScreenState.ts';
import { CardsManualBox } from './ItemsSpentOnPromotion.tsx';
import './detail.css';
import { FireZone } from './EmployeeDismissalButton.tsx';
import { EmployeeSkills } from './EmployeeSkills.tsx';
import { EmploymentDetails } from './EmploymentDetails.tsx';
import { RatingSection } from './LicenceRatingSection.tsx';
import { ProfileHeader } from './ProfileHeader.tsx';
import { XpSection } from './XpSection.tsx';

const close = () => setSelectedEmployee(null);

const Figure = ({ employee, isCovered }: { readonly employee: StaffRecord; readonly isCovered: boolean }) => {
  const picture = charImgSrc(employee);
  return picture ? (
    <IdleCharacterPortrait className="character" src={picture} alt="" active={!isCovered} />
  ) : (
    <i className="character" aria-hidden>
      {ROLE_ICON[employee.role]}
    </i>
  );
};

/** Shows an employee in detail, and the ways to promote or dismiss them. */
export const StaffDetail = ({ employee }: { readonly employee: StaffRecord }) => {
  const [isPromoting, setIsPromoting] = useState(false);
  // When the details close, the keyboard focus returns to the employee's card in the list.
  useEffect(rememberFocus, []);
  return (
    <section className="staff-detail">
      <Figure employee={employee} isCovered={isPromoting} />
      <p className="name-plate">
        <GradeBadge employee={employee} /> <b>{getEmpName(employee)}</b> <small>{roleName(employee.role)}</small>
      </p>
      {/* Closes only the details. The back button that leaves the whole screen is hidden meanwhile. */}
      <button type="button" className="back" onClick={close}>
        {t('stf_back')}
      </button>
      <div className="room-panel staff-panel panel">
        <ProfileHeader employee={employee} />
        <div className="sections">
          <div>
            <EmploymentDetails employee={employee} />
            <RatingSection employee={employee} />
            <XpSection employee={employee} />
          </div>
          <div>
            <EmployeeSkills employee={employee} />
            <CardsManualBox employee={employee} onPromote={() => setIsPromoting(true)} />
          </div>
        </div>
        <FireZone employee={employee} onFired={close} />
      </div>
      {isPromoting && <EnhancementModal employee={employee} onClose={() => setIsPromoting(false)} />}
    </section>
  );
};
