/**
 * Writes the mail about a leased aircraft that the server has taken back, because the company couldn't pay for another term, or
 * because the aircraft was worn out.
 */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { insertEmail } from './insertEmail.ts';
import { type FindJapaneseName, findSenderName } from './mailSenderNames.ts';
import { createMailTranslator, joinParagraphs, type MailTexts, readMailLanguage } from './mailTexts.ts';

export interface LeaseReturnNotice {
  /** The id of the server's event about this return, or null when the server sent no such event. */
  readonly eventId: number | null;
  readonly aircraftName: string;
  readonly registration: string;
  /** What another term would have cost. 0 for a worn-out aircraft, whose lease ends without a fee. */
  readonly requiredFee: number | null;
}

/** What the server says about the aircraft. */
export interface LeaseReturnMetadata {
  readonly aircraft_name?: string | null;
  readonly registration?: string | null;
  readonly required_fee?: number | null;
}

/** Collects what the mail says about the aircraft. To be called while the aircraft is still in the save. */
export const resolveLeaseReturnNotice = (
  db: Database,
  eventId: number | null,
  instanceId: string,
  metadata: LeaseReturnMetadata = {},
): LeaseReturnNotice => {
  const aircraft = db
    .prepare<[string], Pick<OwnedAircraftRow, 'name' | 'short_name' | 'registration' | 'reg'>>(
      'SELECT name, short_name, registration, reg FROM owned_aircraft WHERE server_instance_id = ?',
    )
    .get(instanceId);
  return {
    eventId,
    aircraftName: metadata.aircraft_name || aircraft?.name || aircraft?.short_name || '',
    registration: metadata.registration || aircraft?.registration || aircraft?.reg || '',
    requiredFee: metadata.required_fee ?? null,
  };
};

const texts = {
  subject: { ko: '리스 기체 자동 반납', en: 'Leased Aircraft Automatically Returned', ja: 'リース機体の自動返却' },
  reason: {
    ko: '리스료를 납부할 잔액이 부족하여 리스 기체가 자동 반납되었습니다.',
    en: 'A leased aircraft was automatically returned because the balance was insufficient to pay the lease renewal fee.',
    ja: 'リース更新料を支払う残高が不足していたため、リース機体が自動返却されました。',
  },
  wornOut: {
    ko: '리스 기체의 수명이 다하여 리스 기간이 끝나면서 소유주에게 반납되었습니다.',
    en: 'A leased aircraft reached the end of its service life and was returned to its owner when the lease ended.',
    ja: 'リース機体は寿命に達したため、リース期間の終了とともに所有者へ返却されました。',
  },
  fee: { ko: '갱신에 필요했던 리스료', en: 'Required lease renewal fee', ja: '更新に必要だったリース料' },
} satisfies MailTexts;

/**
 * Writes the mail if the event is new, and returns whether it is new. Without HR staff on duty, the mail for this event is never
 * written.
 */
export const projectLeaseReturnNotification = (
  db: Database,
  notice: LeaseReturnNotice,
  japaneseName: FindJapaneseName,
): boolean =>
  db.transaction(() => {
    const { eventId, aircraftName, registration, requiredFee } = notice;
    if (eventId === null) return false;
    const { changes } = db.prepare('INSERT OR IGNORE INTO lease_return_seen (event_id) VALUES (?)').run(eventId);
    if (changes === 0) return false;
    const language = readMailLanguage(db);
    const from_name = findSenderName(db, 'hrStaff', language, japaneseName);
    if (!from_name) return true;
    const say = createMailTranslator(texts, language);
    const hasFee = requiredFee !== null && Number.isFinite(requiredFee) && requiredFee > 0;
    insertEmail(db, {
      type: 'SYSTEM',
      from_name,
      subject: say('subject'),
      body: joinParagraphs(
        [aircraftName, registration].filter(Boolean).join(' · '),
        say(requiredFee === 0 ? 'wornOut' : 'reason'),
        hasFee ? `${say('fee')}: $${requiredFee.toLocaleString('en-US')}` : '',
      ),
      delete_trigger: `LEASE_RETURN:${eventId}`,
    });
    return true;
  })();
