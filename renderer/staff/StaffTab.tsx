import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { selectHubOperatingHr } from '../../rules/company/hrEmployeeSeating.ts';
import { useFleetAirports } from '../hangar/useFleetAirports.ts';
import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { registerSubBackHandler } from '../state/tabsAndSubScreens.ts';
import { getLang } from '../texts/language.ts';
import { t } from '../texts/texts.ts';
import { getOfficeRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { releaseUnusedImageCache } from '../widgets/imageCache.ts';
import { StaffDetail } from './detail/StaffDetail.tsx';
import { HrOfficer } from './officer/HrOfficer.tsx';
import { StaffPanel } from './StaffPanel.tsx';
import './staff.css';
import { useStaffStore } from '../state/staffStore.ts';
import { restoreStaffView, setSelectedEmployee, useStaffScreenState } from './staffScreenState.ts';

/** Shows the HR employee who looks after the staff at the hub. */
const Officer = (place: { readonly root: HTMLElement | null; readonly isCovered: boolean }) => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const officer = useStaffStore(({ employees }) => selectHubOperatingHr(employees, hub));
  if (!officer) return <p className="nobody">{t('hgr_no_staff')}</p>;
  return <HrOfficer officer={officer} screen="staff" {...place} />;
};

/** Shows all employees, or one of them in detail. */
const StaffTab = () => {
  const { hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const selectedId = useStaffScreenState((view) => view.selectedEmployeeId);
  const selected = useStaffStore(({ employees }) => employees.find(({ employee_id }) => employee_id === selectedId));
  const [root, setRoot] = useState<HTMLElement | null>(null);

  useFleetAirports();
  useLayoutEffect(restoreStaffView, []);
  useEffect(() => {
    registerSubBackHandler(() => {
      const { selectedEmployeeId } = useStaffScreenState.getState();
      setSelectedEmployee(null);
      // Going back first closes an employee's details. If none were open, this returns false, and the player leaves the screen.
      return useStaffStore.getState().employees.some(({ employee_id }) => employee_id === selectedEmployeeId);
    });
    return () => registerSubBackHandler(null);
  }, []);
  // Portraits are large, so an employee's portrait is removed from the image cache when the player leaves their details.
  useEffect(() => (selectedId ? releaseUnusedImageCache : undefined), [selectedId]);

  return (
    <main className="room-tab staff-tab" ref={setRoot}>
      <img className="room" src={getOfficeRoomBg('hr', officeLevel, hub)} alt="" />
      {/* The list stays in the page beneath the details, so that it keeps its scroll position. */}
      <div className={selected ? 'covered' : ''}>
        <Officer root={root} isCovered={selected !== undefined} />
        <StaffPanel />
      </div>
      {selected && <StaffDetail key={selected.employee_id} employee={selected} />}
    </main>
  );
};

const followSettings = (onChange: () => void) => onEventWithinPage('wl:settings-changed', onChange);

/** Builds the whole screen again when the language changes, because a card renders only when its employee changes. */
const StaffTabInLanguage = () => <StaffTab key={useSyncExternalStore(followSettings, getLang)} />;

export default StaffTabInLanguage;
