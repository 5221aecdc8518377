import { getMarketCategory } from '../../rules/market/aircraftForSale.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { CAT_COLOR } from './aircraftCategories.ts';

type Pictured = Pick<CatalogueAircraft, 'image_key' | 'short_name' | 'aircraft_id' | 'category' | 'engine_count'>;

export const aircraftPictureSrc = (imageKey: string): string => (imageKey ? `/images/aircraft/${imageKey}.png` : '');

/** Shows the aircraft's picture, or its short name when there is none. */
export const AircraftPicture = ({ aircraft }: { readonly aircraft: Pictured }) =>
  aircraft.image_key ? (
    <img className="aircraft-picture" src={aircraftPictureSrc(aircraft.image_key)} alt="" loading="lazy" />
  ) : (
    <b className="aircraft-picture" style={{ color: CAT_COLOR[getMarketCategory(aircraft.category, aircraft.engine_count)] }}>
      {aircraft.short_name || aircraft.aircraft_id}
    </b>
  );
