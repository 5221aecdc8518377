/** Loads the short list of well-known airports that is shipped with the page. */
import address from '../../data/airports.csv?url';

interface ListedAirport {
  readonly icao: string;
  readonly name: string;
  readonly lat: number;
  readonly lon: number;
}

const listedAirports = new Map<string, ListedAirport>();

const parseAirports = (csv: string): readonly ListedAirport[] =>
  csv
    .trim()
    .split('\n')
    .slice(1)
    .flatMap((line) => {
      const [icao, name = '', lat, lon] = line.split(',').map((part) => part.trim());
      return icao && lat && lon ? [{ icao, name, lat: Number.parseFloat(lat), lon: Number.parseFloat(lon) }] : [];
    });

export const loadAirports = async (signal: AbortSignal): Promise<void> => {
  const answer = await fetch(address, { signal });
  if (!answer.ok) throw new Error('AIRPORT_LIST_MISSING');
  const csv = await answer.text();
  signal.throwIfAborted();
  for (const airport of parseAirports(csv)) listedAirports.set(airport.icao, airport);
  console.log(`[Airports] Loaded ${listedAirports.size} airports`);
};
