import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { hasMaintenanceWaitingAircraft } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import type { AppTab } from '../state/tabsAndSubScreens.ts';
import { type TextKey, t } from '../texts/texts.ts';
import './navigation.css';

interface Target {
  readonly id: AppTab;
  readonly text: TextKey;
  /** The name of the button's picture. */
  readonly icon: string;
}

const HUB_BTNS: readonly Target[] = [
  { id: 'myinfo', text: 'nav_myinfo', icon: 'myinfo' },
  { id: 'company', text: 'nav_company', icon: 'company' },
];
const HANGAR_BTN: Target = { id: 'hangar', text: 'nav_hangar', icon: 'hangar' };
const MARKET_BTNS: readonly Target[] = [
  { id: 'market', text: 'nav_market', icon: 'aircraftmarket' },
  { id: 'shop', text: 'nav_shop', icon: 'itemshop' },
];
const MAP_BTN: Target = { id: 'map', text: 'nav_map', icon: 'world' };
const MISSION_BTN: Target = { id: 'mission', text: 'nav_mission', icon: 'mission' };

interface Props {
  readonly onNavigate: (tab: AppTab) => void;
}

interface ScreenButtonProps extends Target, Props {
  readonly needsCare?: boolean;
  /** Whether the button has a sound of its own instead of the usual click. */
  readonly hasOwnSound?: boolean;
}

const ScreenButton = ({ id, text, icon, needsCare, hasOwnSound, onNavigate }: ScreenButtonProps) => (
  <button type="button" className="way" data-leads-to={id} data-no-click-sound={hasOwnSound} onClick={() => onNavigate(id)}>
    <img src={`/images/icons/menu/${icon}.png`} alt="" />
    {t(text)}
    {needsCare && <b className="needs-care">!</b>}
  </button>
);

/** Shows the buttons to most other screens. */
export const Navigation = ({ onNavigate }: Props) => {
  const hub = usePlayerStore((player) => player.hubIcaos[0] ?? null);
  const fleet = usePlayerStore((player) => player.aircraft);
  const employees = useStaffStore((staff) => staff.employees);
  const mission = useMissionStore((missions) => missions.activeMission);
  const phase = useMissionStore((missions) => missions.phase);
  const needsMechanic = hasMaintenanceWaitingAircraft(fleet, employees, hub, mission, phase);

  const openMap = () => {
    playSfx('/sounds/ui/intomap.mp3');
    onNavigate('map');
  };
  return (
    <nav className="ways" data-panel="ways">
      <div className="hub-box">
        {hub && <p>★ HUB {msfsAirportCode(hub)}</p>}
        {HUB_BTNS.map((target) => (
          <ScreenButton key={target.id} {...target} onNavigate={onNavigate} />
        ))}
      </div>
      <ScreenButton {...HANGAR_BTN} needsCare={needsMechanic} onNavigate={onNavigate} />
      {MARKET_BTNS.map((target) => (
        <ScreenButton key={target.id} {...target} onNavigate={onNavigate} />
      ))}
      <ScreenButton {...MAP_BTN} onNavigate={openMap} hasOwnSound />
    </nav>
  );
};

export const MissionScreenButton = ({ onNavigate }: Props) => (
  <nav className="mission" data-panel="mission">
    <ScreenButton {...MISSION_BTN} onNavigate={onNavigate} />
  </nav>
);
