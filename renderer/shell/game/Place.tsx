import { getAirportRoomBg, getOfficeRoomBg } from '../../hub/roomPictures.ts';
import { useWeatherScene, type WeatherScenes } from '../../hub/weather/weatherScene.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import type { AppTab } from './tabs.ts';

interface Surroundings extends WeatherScenes {
  readonly officeLevel: number;
  readonly isAtHub: boolean;
}

export type PlaceTab = Exclude<AppTab, 'main'>;

const places: Readonly<Record<PlaceTab, readonly [name: TextKey, picture: (around: Surroundings) => string]>> = {
  myinfo: ['nav_myinfo', ({ officeLevel, hub }) => getOfficeRoomBg('myinfo', officeLevel, hub)],
  company: ['nav_company', ({ officeLevel, hub }) => getOfficeRoomBg('office', officeLevel, hub)],
  staff: ['stf_title', ({ officeLevel, hub }) => getOfficeRoomBg('hr', officeLevel, hub)],
  leaderboard: ['nav_leaderboard', ({ officeLevel, hub }) => getOfficeRoomBg('hr', officeLevel, hub)],
  hangar: [
    'nav_hangar',
    ({ officeLevel, isAtHub, hub, current }) =>
      isAtHub ? getOfficeRoomBg('hangar', officeLevel, hub) : getAirportRoomBg('hangar', current),
  ],
  mission: [
    'nav_mission',
    ({ officeLevel, isAtHub, hub, current }) =>
      isAtHub ? getOfficeRoomBg('dispatcher', officeLevel, hub) : getAirportRoomBg('missionoffice', current),
  ],
  market: ['nav_market', ({ current }) => getAirportRoomBg('aircraftmarket', current)],
  shop: ['nav_shop', ({ current }) => getAirportRoomBg('itemshop', current)],
  map: ['nav_map', () => '/images/start.png'],
};

/** Where a screen will be: its picture and its name. */
export const Place = ({ tab }: { readonly tab: PlaceTab }) => {
  const scenes = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const isAtHub = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao === hubIcaos[0]);
  const [name, getPicture] = places[tab];
  return (
    <section className="place">
      <img src={getPicture({ ...scenes, officeLevel, isAtHub })} alt="" draggable={false} />
      <div className="panel">
        <h1>{t(name)}</h1>
        <p className="hint">{t('app_place_later')}</p>
      </div>
    </section>
  );
};
