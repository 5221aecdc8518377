import type { AppTab } from '../../shell/game/tabs.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import './home.css';

interface Props {
  readonly onNavigate: (tab: AppTab) => void;
  /** Told each time the kind of the player's airport becomes another. */
  readonly onAirportTypeChange: (type: string) => void;
}

/** The airport where the player stands, and the way to every other screen. */
export const MainTab = (_: Props) => {
  const { currentAirportIcao } = usePlayerStore();
  return (
    <main className="home">
      <h2>{currentAirportIcao}</h2>
    </main>
  );
};
