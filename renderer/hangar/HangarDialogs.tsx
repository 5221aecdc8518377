import { useEffect, useRef } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { MessageDialog } from '../widgets/MessageDialog.tsx';
import { AircraftDetail } from './AircraftDetail.tsx';
import { renewLeaseInHangar } from './crewFlightsAndLeaseRenewal.ts';
import { FerryDialog } from './FerryDialog.tsx';
import './hangarDialogs.css';
import { LeaseRenewal } from '../market/own/LeaseRenewal.tsx';
import { closeHangarDialog, type HangarDialog, showAircraftDetails, useHangar } from './hangarStore.ts';
import { MaintenanceDialog } from './MaintenanceDialog.tsx';
import { MoveAircraftToHubDialog } from './MoveAircraftToHubDialog.tsx';

/** Shows a short message above all open dialogs. It is a popover, and the popover that opens last is on top. */
const Toast = ({ icon, text }: { readonly icon: string; readonly text: string }) => {
  const toast = useRef<HTMLOutputElement>(null);
  useEffect(() => toast.current?.showPopover(), []);
  return (
    <output ref={toast} popover="manual" className="hangar-toast">
      <i aria-hidden>{icon}</i>
      {text}
    </output>
  );
};

const OpenDialog = ({ dialog }: { readonly dialog: HangarDialog }) => {
  const id = 'aircraftId' in dialog ? dialog.aircraftId : null;
  const aircraft = usePlayerStore((player) => player.aircraft.find((each) => each.id === id));
  const isGone = id !== null && !aircraft;
  useEffect(() => {
    if (isGone) closeHangarDialog();
  }, [isGone]);
  if (dialog.kind === 'no maintenance needed')
    return <MessageDialog text={t('hgr_maint_not_needed')} button={t('hgr_maint_confirm_yes')} onClose={closeHangarDialog} />;
  // If the aircraft was sold, or if its lease has ended, there is nothing to show.
  if (!aircraft) return null;
  switch (dialog.kind) {
    case 'maintenance':
      return <MaintenanceDialog aircraft={aircraft} />;
    case 'ferry':
      return <FerryDialog aircraft={aircraft} />;
    case 'hub move':
      return <MoveAircraftToHubDialog aircraft={aircraft} asked={dialog} />;
    case 'lease':
      return (
        <LeaseRenewal
          aircraft={aircraft}
          dueAt={dialog.dueAt}
          renew={(id, dueAt) => renewLeaseInHangar(id, dueAt, dialog.forDispatch)}
          onClose={closeHangarDialog}
        />
      );
  }
};

/** Shows the dialogs and messages over the hangar. */
export const HangarDialogs = () => {
  const { dialog, selectedAcId, toast } = useHangar();
  const selected = usePlayerStore((player) => player.aircraft.find(({ id }) => id === selectedAcId));
  const isGone = selectedAcId !== null && !selected;
  useEffect(() => {
    if (isGone) showAircraftDetails(null);
  }, [isGone]);
  return (
    <>
      {selected && (
        <ErrorBoundary key={selected.id} name="hangar-aircraft" as="dialog" onLeave={() => showAircraftDetails(null)}>
          <AircraftDetail aircraft={selected} />
        </ErrorBoundary>
      )}
      {dialog && (
        <ErrorBoundary key={dialog.kind} name="hangar-dialog" as="dialog" onLeave={closeHangarDialog}>
          <OpenDialog dialog={dialog} />
        </ErrorBoundary>
      )}
      {toast && <Toast key={toast.text} {...toast} />}
    </>
  );
};
