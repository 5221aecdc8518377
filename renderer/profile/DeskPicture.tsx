import { usePlayerStore } from '../state/playerStore.ts';
import { getOfficeRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import './deskPicture.css';

/** Shows the player's desk at the hub, with a steaming cup of coffee. */
export const DeskPicture = () => {
  const { hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  return (
    <div className="desk" data-level={Math.min(3, Math.max(1, officeLevel))}>
      <img src={getOfficeRoomBg('myinfo', officeLevel, hub)} alt="" />
      <div className="steam" aria-hidden>
        <i />
        <i />
        <i />
      </div>
    </div>
  );
};
