import { parseMetarTemp } from './metarsAndFlightCategories.ts';
import type { WeatherScene } from './weatherScene.ts';
import './airportWeatherMini.css';

type IconKind = Exclude<WeatherScene['weather'], 'clear'> | 'clear-day' | 'clear-night';

export const airportWeatherIconKind = ({ weather, time }: Pick<WeatherScene, 'weather' | 'time'>): IconKind => {
  if (weather !== 'clear') return weather;
  return time === 'night' ? 'clear-night' : 'clear-day';
};

const Sun = () => (
  <svg viewBox="-12 -12 24 24" aria-hidden="true">
    <circle r="5" fill="#f0a500" />
    <path
      d="M0-8v-3M0 8v3M-8 0h-3M8 0h3M-5.7-5.7l-2.1-2.1M5.7 5.7l2.1 2.1M-5.7 5.7l-2.1 2.1M5.7-5.7l2.1-2.1"
      stroke="#f0a500"
      strokeWidth="2"
      strokeLinecap="round"
    />
  </svg>
);

const Fog = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M6 5h11M3 10h15M7 15h14M4 20h10" stroke="#cfe0f5" strokeWidth="2.2" strokeLinecap="round" />
  </svg>
);

const icons: Readonly<Record<IconKind, React.ReactNode>> = {
  none: '—',
  'clear-day': <Sun />,
  'clear-night': '🌙',
  snow: '🌨️',
  thunder: '⛈️',
  rain: '🌧️',
  fog: <Fog />,
  cloudy: '☁️',
  partly: '⛅',
};

/** Shows the weather of a scene as a small icon, followed by the temperature. */
export const AirportWeatherMini = ({ scene }: { readonly scene: WeatherScene }) => (
  <span className="weather-mini">
    <span className="weather-mini-icon">{icons[airportWeatherIconKind(scene)]}</span>
    {parseMetarTemp(scene.rawMetar) ?? '— '}℃
  </span>
);
