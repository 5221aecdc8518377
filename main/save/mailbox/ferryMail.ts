/** Writes the mail in which the captain says that the aircraft has been ferried to another airport. */
import type { Database } from 'better-sqlite3';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { getAiSearchFerry } from '../../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { Airport } from '../../../rules/records/airports.ts';
import type { Language } from '../../../rules/records/columnTypes.ts';
import type { CockpitSeat, HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { findAircraftByInstanceId } from '../gameState/fleet.ts';
import { findEmail, insertEmail } from './insertEmail.ts';
import type { FindJapaneseName } from './mailSenderNames.ts';
import { readMailLanguage } from './mailTexts.ts';

interface CrewName {
  readonly name: string;
  readonly nameKr: string;
  readonly nameJp: string;
}

/**
 * What the mail says about the ferry flight. These values must be read before the arrival is stored, because that changes them.
 */
export interface FerryNotice {
  readonly aircraft: string;
  readonly registration: string;
  readonly fromIcao: string;
  readonly captain: CrewName;
  readonly copilot: CrewName | null;
}

/**
 * Collects what the mail says. Returns null when the player gets no mail, because there is no captain, or the crew flies to its
 * next mission.
 */
export const readFerryCompletionNotice = (
  db: Database,
  instanceId: string,
  japaneseName: FindJapaneseName,
): FerryNotice | null => {
  const aircraft = findAircraftByInstanceId(db, instanceId);
  if (!aircraft || getAiSearchFerry(aircraft)) return null;
  const readPilot = (slot: CockpitSeat): CrewName | null => {
    const pilot = db
      .prepare<[number, CockpitSeat], Pick<HiredEmployeeRow, 'employee_id' | 'name' | 'name_kr'>>(
        `SELECT employee_id, name, name_kr FROM hired_employees
         WHERE role = 'PILOT' AND assigned_aircraft_id = ? AND pilot_slot = ? ORDER BY hired_id`,
      )
      .get(aircraft.id, slot);
    return pilot ? { name: pilot.name, nameKr: pilot.name_kr, nameJp: japaneseName(pilot.employee_id) ?? '' } : null;
  };
  const captain = readPilot('CAPTAIN');
  return (
    captain && {
      aircraft: aircraft.short_name || aircraft.name || '',
      registration: aircraft.registration || aircraft.reg || '',
      fromIcao: aircraft.transit_from_icao || aircraft.parked_icao || '',
      captain,
      copilot: readPilot('COPILOT'),
    }
  );
};

const nameIn = (language: Language, { name, nameKr, nameJp }: CrewName): string =>
  ({ ko: nameKr, en: name, ja: nameJp })[language] || name || nameKr || nameJp;

interface Story {
  readonly aircraft: string;
  readonly captain: string;
  readonly copilot: string;
  readonly destination: string;
  readonly route: string;
}

const letters: Readonly<Record<Language, { readonly subject: string; readonly body: (story: Story) => string }>> = {
  en: {
    subject: '[Ferry Complete]',
    body: ({
      aircraft,
      captain,
      copilot,
      destination,
      route,
    }) => `Hello, Captain. This is ${captain}, ${aircraft ? `captain of the ${aircraft}` : 'your captain'}.

Our aircraft has arrived safely at ${destination}.
${copilot && `First Officer ${copilot} has arrived safely with us.\n`}
Our route was as follows:
${route}

We'll begin the flight as soon as you approve departure!

Best regards,
${captain}`,
  },
  ja: {
    subject: '[フェリー飛行完了]',
    body: ({ aircraft, captain, copilot, destination, route }) => `キャプテン、お疲れさまです。${aircraft}機長の${captain}です。

当機は${destination}に無事到着しました。
${copilot && `副操縦士の${copilot}も一緒に到着しました。\n`}
今回の飛行経路は以下のとおりです。
${route}

出発の承認をいただければ、すぐに飛行を開始します！

${captain}より`,
  },
  ko: {
    subject: '[페리비행 완료]',
    body: ({
      aircraft,
      captain,
      copilot,
      destination,
      route,
    }) => `안녕하세요 대표님. ${aircraft && `${aircraft} `}기장 ${captain}입니다.

저희 항공기는 ${destination}에 무사히 도착했습니다.
${copilot && `부기장 ${copilot}도 같이 도착했습니다.\n`}
이동한 경로는 다음과 같습니다.
${route}

출항허가 해주시면 바로 비행 시작하겠습니다!

- ${captain} 드림`,
  },
};

type FindAirport = (icao: string) => Pick<Airport, 'name' | 'municipality' | 'iso_country'> | null | undefined;

const countryName = (language: Language, code: string | null | undefined): string => {
  const region = (code ?? '').trim().toUpperCase();
  try {
    return (region && new Intl.DisplayNames(language, { type: 'region' }).of(region)) || region;
  } catch {
    // If the country code is invalid, the mail shows the code itself.
    return region;
  }
};

const describeDestination = (language: Language, icao: string, airport: ReturnType<FindAirport>): string => {
  const [name = '', city = '', country = ''] = [
    airport?.name?.trim(),
    airport?.municipality?.trim(),
    countryName(language, airport?.iso_country),
  ];
  if (language !== 'ja') return [name, city, country].filter(Boolean).join(', ') || msfsAirportCode(icao);
  const place = [city, country].filter(Boolean).join('、');
  return (name && place ? `${name}（${place}）` : name || place) || msfsAirportCode(icao);
};

/** Writes the mail for this arrival unless it exists already, and returns whether it was written. */
export const ensureFerryCompletionEmail = (
  db: Database,
  eventId: string,
  arrivalIcao: string,
  notice: FerryNotice,
  findAirport: FindAirport,
): boolean => {
  const key = `FERRY_COMPLETE:${eventId}`;
  if (findEmail(db, key) !== undefined) return false;
  const language = readMailLanguage(db);
  const captain = nameIn(language, notice.captain);
  if (!captain) throw new Error('FERRY_CAPTAIN_NAME_MISSING');
  const describeStop = (icao: string): string => {
    const city = findAirport(icao)?.municipality?.trim();
    const code = msfsAirportCode(icao);
    if (!city) return code;
    return language === 'ja' ? `${code}（${city}）` : `${code} (${city})`;
  };
  const { aircraft, registration, fromIcao, copilot } = notice;
  const { subject, body } = letters[language];
  insertEmail(db, {
    type: 'SYSTEM',
    from_name: captain,
    subject: `${subject} ${aircraft}${registration && ` (${registration})`}`,
    body: body({
      aircraft,
      captain,
      copilot: copilot ? nameIn(language, copilot) : '',
      destination: describeDestination(language, arrivalIcao, findAirport(arrivalIcao)),
      route: [fromIcao, arrivalIcao].filter(Boolean).map(describeStop).join(' → '),
    }),
    auto_delete: 1,
    delete_trigger: key,
    related_icao: arrivalIcao,
  });
  return true;
};
