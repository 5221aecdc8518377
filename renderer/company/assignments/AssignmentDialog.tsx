import { useEffect } from 'react';
import { useStaffStore } from '../../state/staffStore.ts';
import { t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { closeAssignmentDialog } from '../shownCompanyDialog.ts';
import './assignments.css';
import { usePendingCrewAssignStore } from '../../state/crewChanges.ts';
import { showAssignmentTab, useAssignmentDialog } from './assignments.ts';
import { CrewSeats } from './CrewSeats.tsx';
import { HubSeats } from './HubSeats.tsx';
import { getStaffPortrait } from './portraits.ts';

/** Loads the pilots' pictures before their list opens. */
const usePilotPictures = (): void => {
  const employees = useStaffStore((staff) => staff.employees);
  useEffect(() => {
    const pilots = employees.filter(({ role, image_file }) => role === 'PILOT' && image_file);
    for (const picture of new Set(pilots.map(getStaffPortrait))) new Image().src = picture;
  }, [employees]);
};

const halves = { crew: 'cp_tab_crew', hub: 'cp_tab_hub' } as const;

/** Shows who flies which aircraft, and who works at the hub. */
export const AssignmentDialog = () => {
  const { half, message } = useAssignmentDialog();
  const isSaving = usePendingCrewAssignStore(({ inFlight }) => inFlight !== null);
  usePilotPictures();
  return (
    <Dialog label={t('cp_assign_btn')} className="assignments" onDismiss={() => void closeAssignmentDialog()}>
      <header>
        <div className="tabs" role="tablist">
          {(['crew', 'hub'] as const).map((each) => (
            <button key={each} type="button" role="tab" aria-selected={each === half} onClick={() => showAssignmentTab(each)}>
              {t(halves[each])}
            </button>
          ))}
        </div>
        {message && !message.ok ? (
          <p className="error" role="alert">
            {message.text}
          </p>
        ) : (
          <p className="success" role="status">
            {message?.text}
          </p>
        )}
        <CloseButton aria-busy={isSaving} onClick={() => void closeAssignmentDialog()} />
      </header>
      <div className="seats">{half === 'crew' ? <CrewSeats /> : <HubSeats />}</div>
    </Dialog>
  );
};
