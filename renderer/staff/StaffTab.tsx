import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { selectHubOperatingHr } from '../../rules/company/hrSeats.ts';
import { useFleetAirports } from '../hangar/useFleetAirports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { registerSubBackHandler } from '../state/tabs.ts';
import { hear } from '../state/windowEvents.ts';
import { getLang } from '../texts/language.ts';
import { t } from '../texts/texts.ts';
import { getOfficeRoomBg } from '../weather/roomPictures.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { releaseUnusedImageCache } from '../widgets/imageCache.ts';
import { StaffDetail } from './detail/StaffDetail.tsx';
import { HrOfficer } from './officer/HrOfficer.tsx';
import { StaffPanel } from './StaffPanel.tsx';
import './staff.css';
import { useStaffStore } from '../state/staffStore.ts';
import { restoreStaffView, selectEmployee, useStaffView } from './staffView.ts';

/** Who looks after the staff at the hub. */
const Officer = (place: { readonly root: HTMLElement | null; readonly isCovered: boolean }) => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const officer = useStaffStore(({ employees }) => selectHubOperatingHr(employees, hub));
  if (!officer) return <p className="nobody">{t('hgr_no_staff')}</p>;
  return <HrOfficer officer={officer} screen="staff" {...place} />;
};

/** The company's people: all of them, or one at length. */
const StaffTab = () => {
  const { hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const selectedId = useStaffView((view) => view.selectedEmployeeId);
  const selected = useStaffStore(({ employees }) => employees.find(({ employee_id }) => employee_id === selectedId));
  const [root, setRoot] = useState<HTMLElement | null>(null);

  useFleetAirports();
  useLayoutEffect(restoreStaffView, []);
  useEffect(() => {
    registerSubBackHandler(() => {
      const { selectedEmployeeId } = useStaffView.getState();
      selectEmployee(null);
      // One who has just been dismissed has left the screen already.
      return useStaffStore.getState().employees.some(({ employee_id }) => employee_id === selectedEmployeeId);
    });
    return () => registerSubBackHandler(null);
  }, []);
  // His portrait is large, and the next one too.
  useEffect(() => (selectedId ? releaseUnusedImageCache : undefined), [selectedId]);

  return (
    <main className="room-tab staff-tab" ref={setRoot}>
      <img className="room" src={getOfficeRoomBg('hr', officeLevel, hub)} alt="" draggable={false} />
      {/* Stays: the player comes back to the same place in the list. */}
      <div className={selected ? 'covered' : ''}>
        <Officer root={root} isCovered={selected !== undefined} />
        <StaffPanel />
      </div>
      {selected && <StaffDetail key={selected.employee_id} employee={selected} />}
    </main>
  );
};

const followSettings = (onChange: () => void) => hear('wl:settings-changed', onChange);

/** Its cards are drawn anew only for news of their own: another language takes new ones. */
const StaffTabInLanguage = () => <StaffTab key={useSyncExternalStore(followSettings, getLang)} />;

export default StaffTabInLanguage;
