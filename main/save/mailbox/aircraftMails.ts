/** Writes the mails about an aircraft that has returned to the hub, or that has been delivered. */
import type { Database } from 'better-sqlite3';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { findAircraftByInstanceId } from '../gameState/fleet.ts';
import { findEmail, insertEmail } from './insertEmail.ts';
import { type FindJapaneseName, findSenderName } from './mailSenderNames.ts';
import { createMailTranslator, joinParagraphs, type MailTexts, readMailLanguage } from './mailTexts.ts';

const hubReturn = {
  team: { ko: '정비팀', en: 'Maintenance Team', ja: '整備チーム' },
  subject: { ko: '[허브 복귀] {name} · {icao}', en: '[Hub Return] {name} · {icao}', ja: '[ハブ帰還] {name} · {icao}' },
  greeting: { ko: '안녕하세요, 대표님.', en: 'Hello, Director.', ja: '社長、' },
  message: {
    ko: '{name}이(가) 허브 공항 {icao}에 복귀했습니다. ✈',
    en: '{name} has returned to hub airport {icao}. ✈',
    ja: '{name}がハブ空港{icao}に帰還しました。✈',
  },
} satisfies MailTexts;

const delivery = {
  team: hubReturn.team,
  subject: { ko: '항공기 인도 완료', en: 'Aircraft Delivery Complete', ja: '航空機の引き渡し完了' },
  message: {
    ko: '{name} ({registration})의 인도가 완료되어 보유 항공기에 추가되었습니다.',
    en: '{name} ({registration}) has been delivered and added to your fleet.',
    ja: '{name}（{registration}）の引き渡しが完了し、保有機体に追加されました。',
  },
  place: { ko: '현재 위치: {icao}', en: 'Current location: {icao}', ja: '現在地: {icao}' },
  advice: {
    ko: '항공기 화면에서 확인해 주세요.',
    en: 'Check the Aircraft screen for details.',
    ja: '「航空機」の画面でご確認ください。',
  },
} satisfies MailTexts;

/**
 * Writes the mail for this event unless it exists already, and returns whether it was written. Throws when the aircraft isn't in
 * the save.
 */
export const writeHubReturnMail = (
  db: Database,
  instanceId: string,
  eventId: string,
  hubIcao: string,
  japaneseName: FindJapaneseName,
): boolean => {
  const key = `HUB_RETURN:${eventId}`;
  if (findEmail(db, key) !== undefined) return false;
  const aircraft = findAircraftByInstanceId(db, instanceId);
  if (!aircraft) throw new Error('HUB_RETURN_AIRCRAFT_MISSING');
  const language = readMailLanguage(db);
  const say = createMailTranslator(hubReturn, language, {
    name: aircraft.short_name || aircraft.name || 'Aircraft',
    icao: msfsAirportCode(hubIcao),
  });
  const from_name = findSenderName(db, 'mechanicAt', language, japaneseName, hubIcao) || say('team');
  insertEmail(db, {
    type: 'MAINTENANCE',
    from_name,
    subject: say('subject'),
    body: joinParagraphs(say('greeting'), say('message'), `— ${from_name}`),
    auto_delete: 1,
    delete_trigger: key,
    related_icao: hubIcao,
  });
  return true;
};

type DeliveryMail = 'written' | 'known' | 'not delivered yet';

/** Writes the mail about the aircraft's delivery, unless the mail exists already or the aircraft hasn't arrived yet. */
export const writeDeliveryMail = (db: Database, instanceId: string, japaneseName: FindJapaneseName): DeliveryMail => {
  const key = `AIRCRAFT_ACQUIRED:${instanceId}`;
  if (findEmail(db, key) !== undefined) return 'known';
  const aircraft = findAircraftByInstanceId(db, instanceId);
  if (!aircraft?.parked_icao) return 'not delivered yet';
  const language = readMailLanguage(db);
  const say = createMailTranslator(delivery, language, {
    name: aircraft.name || aircraft.short_name || 'Aircraft',
    registration: aircraft.registration || aircraft.reg || '-',
    icao: msfsAirportCode(aircraft.parked_icao),
  });
  insertEmail(db, {
    type: 'AIRCRAFT_ACQUIRED',
    from_name: findSenderName(db, 'bestMechanic', language, japaneseName) || say('team'),
    subject: say('subject'),
    body: joinParagraphs(say('message'), say('place'), say('advice')),
    auto_delete: 1,
    delete_trigger: key,
    related_icao: aircraft.parked_icao,
  });
  return 'written';
};
