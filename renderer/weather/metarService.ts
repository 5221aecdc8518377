/**
 * Asks two weather services. The first reports on many airports in one request. If it can't be reached, the second is asked for
 * each station separately.
 */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import type { ServerMs } from '../../rules/times.ts';

export type MetarFetchStatus =
  | 'ok'
  /** The first service couldn't be reached, and the second doesn't have a report for every airport. */
  | 'fallback'
  | 'rate-limited'
  | 'unavailable';

/** Finds an airport's report by the code that the databases use. */
type MetarAnswer = (icao: string) => string | undefined;

const reportLine = /^(?:METAR |SPECI )?([A-Z0-9]{3,7}) \d{6}Z(?:\s|$)/;

/** Reads the reports in an answer. Returns null when any line is something else, such as a part of a hotel's sign-in page. */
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

/** Returns the reports of these airports, or why there are none. After "unreachable", the caller can try the second service. */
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

/** Reads a station's file: the time of the observation, then the report. Returns null when it is too old, or from the future. */
const parseNoaaStation = (file: string, sentCode: string, now: ServerMs): string | null => {
  const [time = '', ...lines] = file
    .trim()
    .split('\n')
    .map((line) => line.trim());
  if (!/^\d{4}\/\d\d\/\d\d \d\d:\d\d$/.test(time)) return null;
  const age = now - Date.parse(`${time.replaceAll('/', '-').replace(' ', 'T')}Z`);
  // This also rejects an impossible date, whose age is NaN.
  if (!(age >= -30 * MINUTE_MS && age <= 180 * MINUTE_MS)) return null;
  return lines.find((line) => line.startsWith(`${sentCode} `)) ?? null;
};

/**
 * Returns the station's latest report, or null when that is too old or missing. Throws when the service doesn't answer at all,
 * because asking for other stations would be useless, too.
 */
export const fetchNoaaStation = async (icao: string, now: ServerMs): Promise<string | null> => {
  const code = msfsAirportCode(icao);
  try {
    const file = await window.httpAPI.get(`https://${outsideHosts.weatherStations}/data/observations/metar/stations/${code}.TXT`);
    return parseNoaaStation(file, code, now);
  } catch (error) {
    // The service answers with an error status, usually 404, when the airport has no station.
    if (findStatus(error)) return null;
    throw error;
  }
};
