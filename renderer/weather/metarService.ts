/** Asks the two weather services: one for many airports at once, and one for a single station when the first is out of reach. */
import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import type { ServerMs } from '../../rules/times.ts';

export type MetarFetchStatus =
  | 'ok'
  /** Asked station by station, and not every airport has a report. */
  | 'fallback'
  | 'rate-limited'
  | 'unavailable';

/** Finds an airport's report by its stored code. */
type MetarAnswer = (icao: string) => string | undefined;

const reportLine = /^(?:METAR |SPECI )?([A-Z0-9]{3,7}) \d{6}Z(?:\s|$)/;

/** Null when one line isn't a report: then the answer is no answer, such as the page of a hotel's network. */
const readAnswer = (body: string): MetarAnswer | null => {
  const reports = new Map<string, string>();
  for (const line of body.trim() ? body.trim().split('\n') : []) {
    const report = line.trim();
    const code = reportLine.exec(report)?.[1];
    if (!code) return null;
    if (!reports.has(code)) reports.set(code, report.replace(/^(?:METAR|SPECI) /, ''));
  }
  return (icao) => reports.get(msfsAirportCode(icao));
};

const askMetars = (icaos: readonly string[]): Promise<string> =>
  window.httpAPI.get(`https://${outsideHosts.weather}/api/data/metar?ids=${icaos.map(msfsAirportCode).join(',')}&format=raw`);

const findStatus = (error: unknown): string | undefined => /HTTP_STATUS:(\d{3})/.exec(String(error))?.[1];

/** The reports of these airports, or why there are none. "unreachable" leaves the stations' own files to try. */
export const requestMetars = async (
  icaos: readonly string[],
): Promise<MetarAnswer | 'rate-limited' | 'unavailable' | 'unreachable'> => {
  try {
    return readAnswer(await askMetars(icaos)) ?? 'unavailable';
  } catch (error) {
    const status = findStatus(error);
    if (!status) return 'unreachable';
    return status === '429' ? 'rate-limited' : 'unavailable';
  }
};

export const checkMetarServiceAvailable = (probeIcao: string): Promise<boolean> =>
  askMetars([probeIcao]).then(
    () => true,
    () => false,
  );

const MINUTE_MS = 60_000;

/** A station's file: the time of its observation, then the report. Null when that is old, or of a wrong clock. */
const parseNoaaStation = (file: string, sentCode: string, now: ServerMs): string | null => {
  const [time = '', ...lines] = file
    .trim()
    .split('\n')
    .map((line) => line.trim());
  if (!/^\d{4}\/\d\d\/\d\d \d\d:\d\d$/.test(time)) return null;
  const age = now - Date.parse(`${time.replaceAll('/', '-').replace(' ', 'T')}Z`);
  // An impossible date has no age and fails too.
  if (!(age >= -30 * MINUTE_MS && age <= 180 * MINUTE_MS)) return null;
  return lines.find((line) => line.startsWith(`${sentCode} `)) ?? null;
};

/** Null without a report of today. Fails when the service doesn't answer at all: it would keep silent of the next one too. */
export const fetchNoaaStation = async (icao: string, now: ServerMs): Promise<string | null> => {
  const code = msfsAirportCode(icao);
  try {
    const file = await window.httpAPI.get(`https://${outsideHosts.weatherStations}/data/observations/metar/stations/${code}.TXT`);
    return parseNoaaStation(file, code, now);
  } catch (error) {
    // Most airports have no station: the service answers 404.
    if (findStatus(error)) return null;
    throw error;
  }
};
