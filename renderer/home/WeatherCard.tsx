import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { fill, t } from '../texts/texts.ts';
import { AirportWeatherMini } from '../weather/AirportWeatherMini.tsx';
import type { CachedMetar } from '../weather/metarCache.ts';
import { catBg, catColor, type ParsedMetar } from '../weather/metarsAndFlightCategories.ts';
import { phenIcon } from '../weather/phenomenonAndWindIcons.ts';
import type { AirportScene } from '../weather/weatherScene.ts';
import { ceilingText, mainPhenomena, pressureText, temperatureText, visibilityText, windText } from './weatherReportTexts.ts';

interface Props {
  readonly icao: string;
  readonly scene: AirportScene;
  readonly metar: CachedMetar | undefined;
  readonly report: ParsedMetar;
}

/** Shows the latest weather report of the airport, or of the nearest one with a weather station. */
export const WeatherCard = ({ icao, scene, metar, report }: Props) => {
  if (!metar) return <p className="no-weather">{t(scene.metarLoaded ? 'wx_no_data' : 'wx_loading')}</p>;
  const { raw, flightCat, nearestIcao, nearestDistNm } = metar;
  const cells = [
    ['💨', t('wx_wind'), windText(report)],
    ['👁', t('wx_visibility'), visibilityText(report)],
    ['🌡', t('wx_temp_dew'), temperatureText(report)],
    ['🔵', 'QNH', pressureText(report)],
    ['☁', t('wx_ceiling'), ceilingText(report, raw)],
  ] as const;
  return (
    <div className="weather-report">
      <p>
        <span className="badge" style={{ color: catColor[flightCat], background: catBg[flightCat] }}>
          {flightCat}
        </span>
        <AirportWeatherMini scene={scene} />
        {mainPhenomena(report).map((word) => (
          <span key={word}>
            {phenIcon(word)} {word}
          </span>
        ))}
        {nearestIcao && (
          <span title={fill(t('wx_nearest_tip'), { icao: msfsAirportCode(icao) })}>
            📍 {msfsAirportCode(nearestIcao)} {t('wx_nearest_ref')} ({nearestDistNm}nm)
          </span>
        )}
      </p>
      <dl>
        {cells.map(([icon, label, value]) => (
          <div key={label}>
            <dt>
              <span aria-hidden="true">{icon}</span> {label}
            </dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <code>{raw}</code>
    </div>
  );
};
