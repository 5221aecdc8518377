import { lifeColor } from '../../../rules/market/aircraftLifeColors.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { t } from '../../texts/texts.ts';
import { AircraftLifeBar } from '../AircraftLifeBar.tsx';
import { remainingAndTotalLifeHours } from './ownAircraft.ts';

/** Shows how many hours the aircraft can still fly. */
export const RemainingLife = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const { left, whole } = remainingAndTotalLifeHours(aircraft);
  const color = lifeColor(left, whole);
  return (
    <span className="life">
      {t('mkt_sell_life')}{' '}
      <b style={{ color }}>
        {Math.round(left)}h / {Math.round(whole)}h
      </b>
      <AircraftLifeBar share={left / whole} color={color} />
    </span>
  );
};
