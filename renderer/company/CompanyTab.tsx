import { type ComponentType, useEffect, useState } from 'react';
import { selectHubOperatingHr } from '../../rules/company/hrEmployeeSeating.ts';
import { NameChangeModal } from '../header/NameChangeModal.tsx';
import { HrOfficer } from '../staff/officer/HrOfficer.tsx';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAircraftCatalogue, loadAirports } from '../state/referenceData.ts';
import { Rain, Snow } from '../weather/Precipitation.tsx';
import { getOfficeRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { AssetDialog } from './assets/AssetDialog.tsx';
import { AssignmentDialog } from './assignments/AssignmentDialog.tsx';
import { loadHrEmployeeSeating, useHubStaff } from './assignments/hubSeatAssignment.ts';
import { CompanyHeader } from './CompanyHeader.tsx';
import { CompanyNav } from './CompanyNav.tsx';
import {
  type CompanyDialog,
  closeCompanyDialog,
  closeOfficeUpgradeNotice,
  isCompanyScreenCovered,
  leaveCompanyScreen,
  useCompanyDialog,
} from './shownCompanyDialog.ts';
import './company.css';
import { HubOfficeNotice } from './HubOfficeNotice.tsx';
import { HubCommunityModal } from './hub/CompaniesAtHubsDialog.tsx';
import { HubCard } from './hub/HubCard.tsx';
import { HubTransferModal } from './hub/HubTransferModal.tsx';
import { resetHubTransfer } from './hub/hubAirportChange.ts';
import { LoanDialog } from './loans/LoanDialog.tsx';
import { clearLoanDialogFields } from './loans/loans.ts';
import { OfficeCard } from './office/OfficeCard.tsx';
import { OfficeUpgradeDialog, OfficeUpgradeNotice } from './office/OfficeDialogs.tsx';

/** The office level whose room has no window, so that neither rain nor snow can be seen. */
const ROOM_WITHOUT_SKY = 2;

const Room = () => {
  const { hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const hasSky = officeLevel !== ROOM_WITHOUT_SKY;
  return (
    <>
      <img className="room" src={getOfficeRoomBg('office', officeLevel, hub)} alt="" />
      {hasSky && hub.isRaining && <Rain />}
      {hasSky && hub.backgroundWeather === 'snow' && <Snow />}
    </>
  );
};

/** Shows the employee who runs the office. */
const Officer = ({ root }: { readonly root: HTMLElement | null }) => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const { employees, clerks, hrSeats } = useHubStaff();
  const isCovered = useCompanyDialog(isCompanyScreenCovered);
  const officer = clerks.length > 0 ? hrSeats[0] : selectHubOperatingHr(employees, hub);
  return officer && <HrOfficer officer={officer} screen="company" root={root} isCovered={isCovered} />;
};

const dialogs: Readonly<Record<CompanyDialog, ComponentType>> = {
  rename: () => <NameChangeModal target="company_name" onClose={closeCompanyDialog} />,
  community: HubCommunityModal,
  'hub transfer': HubTransferModal,
  'office upgrade': OfficeUpgradeDialog,
  loans: LoanDialog,
  assets: AssetDialog,
  assignments: AssignmentDialog,
};

const Dialogs = () => {
  const dialog = useCompanyDialog((state) => state.dialog);
  const hasHub = usePlayerStore(({ hubIcaos }) => hubIcaos.length > 0);
  const Opened = dialog && (dialog !== 'hub transfer' || hasHub) && dialogs[dialog];
  return (
    <>
      {Opened && (
        <ErrorBoundary key={dialog} name="company-dialog" as="dialog" onLeave={leaveCompanyScreen}>
          <Opened />
        </ErrorBoundary>
      )}
      <ErrorBoundary name="office-upgraded" as="dialog" onLeave={closeOfficeUpgradeNotice}>
        <OfficeUpgradeNotice />
      </ErrorBoundary>
    </>
  );
};

/**
 * Shows the company's screen: the office at its hub, the employee who runs the office, and a panel about the company with buttons
 * for its dialogs.
 */
const CompanyTab = () => {
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  const here = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  useEffect(() => {
    void loadAirports(hub ? [hub, here] : [here]);
  }, [hub, here]);
  useEffect(() => {
    void loadAircraftCatalogue();
    loadHrEmployeeSeating();
    return () => {
      leaveCompanyScreen();
      resetHubTransfer();
      clearLoanDialogFields();
    };
  }, []);
  return (
    <main className="room-tab company-tab" ref={setRoot}>
      <Room />
      <Officer root={root} />
      <HubOfficeNotice />
      <section className="room-panel company-right panel">
        <CompanyHeader />
        <div className="company-cards">
          <HubCard />
          <OfficeCard />
        </div>
        <CompanyNav />
      </section>
      <Dialogs />
    </main>
  );
};

export default CompanyTab;
