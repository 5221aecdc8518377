/** Writes the mail in which the captain says that the aircraft has finished its mission, and waits where it landed. */
import type { Database } from 'better-sqlite3';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { fill } from '../../../rules/fill.ts';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { findEmail, insertEmail } from './insertEmail.ts';
import { type FindJapaneseName, findSenderName } from './mailSenderNames.ts';
import { createMailTranslator, joinParagraphs, type MailTexts, readMailLanguage } from './mailTexts.ts';

const texts = {
  captain: { ko: '기장', en: 'Captain', ja: '機長' },
  aircraft: { ko: '항공기', en: 'Aircraft', ja: '航空機' },
  subject: {
    ko: '[현지공항 대기] {name} · {icao}',
    en: '[Local Standby] {name} · {icao}',
    ja: '[現地待機] {name} · {icao}',
  },
  greeting: { ko: '안녕하세요, 대표님.', en: 'Hello, Director.', ja: '社長、' },
  registered: { ko: '{name} ({reg})', en: '{name} ({reg})', ja: '{name}（{reg}）' },
  message: {
    ko: '{registered}이(가) 의뢰를 완료하고 {icao} 공항에서 대기 중입니다.',
    en: '{registered} has completed its mission and is standing by at {icao}.',
    ja: '{registered}は依頼を完了し、{icao}で待機しています。',
  },
} satisfies MailTexts;

type WaitingAircraft = Pick<OwnedAircraftRow, 'name' | 'short_name' | 'registration' | 'reg' | 'parked_icao'>;

/**
 * Writes the mail for this mission unless it exists already, and returns whether it was written. Throws when the aircraft's
 * location is unknown.
 */
export const ensureAiWaitEmail = (
  db: Database,
  aircraftId: number,
  sessionId: string,
  japaneseName: FindJapaneseName,
): boolean => {
  const key = `AI_LOCAL_WAIT:${sessionId}`;
  if (findEmail(db, key) !== undefined) return false;
  const aircraft = db
    .prepare<[number], WaitingAircraft>(
      'SELECT name, short_name, registration, reg, parked_icao FROM owned_aircraft WHERE id = ?',
    )
    .get(aircraftId);
  if (!aircraft?.parked_icao) throw new Error('AI_WAIT_AIRCRAFT_LOCATION_MISSING');
  const language = readMailLanguage(db);
  const name = aircraft.short_name || aircraft.name || texts.aircraft[language];
  const registered = fill(texts.registered[language], { name, reg: aircraft.registration || aircraft.reg || '—' });
  const say = createMailTranslator(texts, language, { name, registered, icao: msfsAirportCode(aircraft.parked_icao) });
  const from_name = findSenderName(db, 'captainOf', language, japaneseName, sessionId) || say('captain');
  insertEmail(db, {
    type: 'SYSTEM',
    from_name,
    subject: say('subject'),
    body: joinParagraphs(say('greeting'), say('message'), `— ${from_name}`),
    auto_delete: 1,
    delete_trigger: key,
    related_icao: aircraft.parked_icao,
  });
  return true;
};
