/** The colours and labels by which screens show an airport's size. */
import type { AirportType } from '../../rules/records/airports.ts';

export {
  AIRPORT_TYPE_COLOR as AP_TYPE_COLOR,
  AIRPORT_TYPE_LABEL as AP_TYPE_LABEL,
} from '../../rules/missions/competitiveContractBoard.ts';

export const AP_TYPE_BG: Readonly<Record<AirportType, string>> = {
  large_airport: 'rgba(155,89,182,0.18)',
  medium_airport: 'rgba(74,144,217,0.18)',
  small_airport: 'rgba(39,174,96,0.18)',
};
