import Sqlite, { type Database } from 'better-sqlite3';
import { beforeEach, expect, test, vi } from 'vitest';
import type { NewEmail } from '../../../bridge/emails.ts';
import type { EmailRow } from '../../../rules/records/mail.ts';
import { ensureEmailsSchema } from '../schema/emails.ts';
import { tableDefinitionsOfEmptySave } from '../schema/emptySaves.ts';
import { LEASE_RETURN_SEEN_TABLE } from '../schema/gameStateTables.ts';
import { ensureHiredEmployeesSchema } from '../schema/hiredEmployees.ts';
import { ensureOwnedAircraftSchema } from '../schema/ownedAircraft.ts';
import { ensureUserStatusSchema } from '../schema/playerAndCompanyColumns.ts';
import { createMailbox } from './mailbox.ts';
import { projectRewardMails } from './storedServerMails.ts';
import { projectLeaseReturnNotification, resolveLeaseReturnNotice } from './writeLeaseReturnMail.ts';

const error = vi.spyOn(console, 'error');
const employees = new Sqlite(':memory:');
employees.exec("CREATE TABLE employees (id, name_jp); INSERT INTO employees VALUES ('MEC001', 'ケン'), ('HRM001', '')");

const setUp = () => {
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['game_state.db']);
  ensureUserStatusSchema(db);
  ensureHiredEmployeesSchema(db);
  ensureOwnedAircraftSchema(db);
  ensureEmailsSchema(db);
  db.exec(LEASE_RETURN_SEEN_TABLE);
  db.exec(`
    INSERT INTO user_status (id, language, level, pilot_rating_index) VALUES (1, 'ko', 22, 1);
    INSERT INTO hired_employees (hired_id, employee_id, name, name_kr, role, grade, current_level, status, assigned_icao, current_rating)
    VALUES (1, 'MEC001', 'Ken', '켄', 'MECHANIC', 'R', 9, 'UNASSIGNED', 'UTSS', ''),
      (2, 'MEC002', 'Ann', '앤', 'MECHANIC', 'R', 9, 'ASSIGNED', 'RKPC', ''),
      (3, 'MEC002', 'Ann', '앤', 'MECHANIC', 'SR', 1, 'ASSIGNED', 'RKPC', ''),
      (4, 'MEC001', 'Ken', '켄', 'MECHANIC', 'SR', 5, 'ASSIGNED', 'RKPC', '');
    INSERT INTO owned_aircraft (name, short_name, registration, reg, parked_icao, server_instance_id)
    VALUES ('Cessna $& Skyhawk', 'C172', NULL, '', 'UTSS', 'a1'), ('Baron', 'BE58', 'HL1001', '', NULL, 'a2')`);
  const pushToWindow = vi.fn();
  const mailbox = createMailbox({
    save: { getGameStateDb: () => db },
    reference: { getMasterEmployeesDb: () => employees },
    pushToWindow,
  });
  return { db, pushToWindow, ...mailbox };
};

let box: ReturnType<typeof setUp>;
let db: Database;
beforeEach(() => {
  error.mockReset().mockReturnValue(undefined);
  box = setUp();
  db = box.db;
});

const readAll = () => box.handlers['emails:get-all']() as EmailRow[];
const speakIn = (language: string) => db.prepare('UPDATE user_status SET language = ?').run(language);

const mail: NewEmail = { type: 'CRAFT_COMPLETE', from_name: 'Ken', subject: 'Done', body: 'Your aircraft is ready.' };

test('a mail with a unique key is stored only once, but a mail without a key is stored each time it is added', () => {
  const add = box.handlers['emails:add'];
  add(mail);
  add(mail);
  add({ ...mail, delete_trigger: 'MAINTENANCE:m1' });
  expect(add({ ...mail, delete_trigger: 'MAINTENANCE:m1' })).toBe(3);
  expect(readAll().map(({ id }) => id)).toEqual([3, 2, 1]);
  expect(box.pushToWindow.mock.calls).toEqual([['emails:added'], ['emails:added'], ['emails:added']]);
  box.handlers['emails:mark-read'](2);
  expect(box.handlers['emails:get-unread-count']()).toBe(2);
});

test('mails are sorted by time, even if their times are stored in different formats', () => {
  for (const [subject, time] of Object.entries({
    old: '2026-01-02 03:00:00',
    new: '2026-01-02T03:00:01.000Z',
    older: '2026-01-02T02:00:00Z',
  })) {
    db.prepare("INSERT INTO emails (type, from_name, subject, body, created_at) VALUES ('SYSTEM', '', ?, '', ?)").run(
      subject,
      time,
    );
  }
  expect(readAll().map(({ subject }) => subject)).toEqual(['new', 'old', 'older']);
});

test.each([
  ['ko', '켄', '[허브 복귀] C172 · UZSS', '안녕하세요, 대표님.\n\nC172가 허브 공항 UZSS에 복귀했습니다. ✈\n\n— 켄'],
  ['en', 'Ken', '[Hub Return] C172 · UZSS', 'Hello, Director.\n\nC172 has returned to hub airport UZSS. ✈\n\n— Ken'],
  ['ja', 'ケン', '[ハブ帰還] C172 · UZSS', '社長、\n\nC172がハブ空港UZSSに帰還しました。✈\n\n— ケン'],
])('one mail announces that an aircraft has returned to the hub (language setting: %s)', (language, from_name, subject, body) => {
  speakIn(language);
  expect(box.ensureAircraftHubReturnEmail('a1', 'e1', 'UTSS')).toBe(true);
  expect(box.ensureAircraftHubReturnEmail('a1', 'e1', 'UTSS')).toBe(false);
  expect(readAll()).toMatchObject([{ type: 'MAINTENANCE', from_name, subject, body, auto_delete: 1, related_icao: 'UTSS' }]);
  expect(() => box.ensureAircraftHubReturnEmail('unknown', 'e2', 'UTSS')).toThrow('HUB_RETURN_AIRCRAFT_MISSING');
});

test.each([
  [
    'fr',
    '켄',
    'Cessna $& Skyhawk (-)의 인도가 완료되어 보유 항공기에 추가되었습니다.\n\n현재 위치: UZSS\n\n항공기 화면에서 확인해 주세요.',
  ],
  [
    'en',
    'Ken',
    'Cessna $& Skyhawk (-) has been delivered and added to your fleet.\n\nCurrent location: UZSS\n\nCheck the Aircraft screen for details.',
  ],
  [
    'ja',
    'ケン',
    'Cessna $& Skyhawk（-）の引き渡しが完了し、保有機体に追加されました。\n\n現在地: UZSS\n\n「航空機」の画面でご確認ください。',
  ],
])('one mail announces that an aircraft has been delivered (language setting: %s)', (language, from_name, body) => {
  speakIn(language);
  expect([box.ensureAircraftAcquiredEmail('a1'), box.ensureAircraftAcquiredEmail('a1')]).toEqual([true, true]);
  expect(readAll()).toMatchObject([{ type: 'AIRCRAFT_ACQUIRED', from_name, body }]);
  expect(box.pushToWindow).toHaveBeenCalledTimes(1);
});

test("`ensureAircraftAcquiredEmail` returns false while the aircraft is still on its way, and when the mail can't be written", () => {
  expect(box.ensureAircraftAcquiredEmail('a2')).toBe(false);
  expect(error).not.toHaveBeenCalled();
  db.close();
  expect(box.ensureAircraftAcquiredEmail('a1')).toBe(false);
  expect(error).toHaveBeenCalledWith('[aircraft-acquired-email] failed', expect.any(Error));
});

test('each check ride is announced by exactly one mail, whose text comes from the page', () => {
  const notice = (level: number, name: string) => ({ level, fromName: 'HQ', subject: `${name} exam`, body: 'Good luck' });
  const ensure = (notices: unknown) => [
    box.handlers['emails:ensure-check-ride'](notices),
    db.prepare('SELECT check_ride_email_notified_mask FROM user_status').pluck().get(),
  ];
  expect(ensure('no list')).toEqual([0, 1]);
  expect(ensure([notice(5, 'Multi'), notice(10, 'Jet'), null, { ...notice(20, 'Airliner'), body: '' }])).toEqual([1, 3]);
  expect(ensure([notice(10, 'Jet'), notice(20, 'Airliner'), notice(25, 'Heavy')])).toEqual([1, 7]);
  expect(ensure([notice(10, 'Jet'), notice(20, 'Airliner')])).toEqual([0, 7]);
  expect(readAll().map(({ subject }) => subject)).toEqual(['Airliner exam', 'Jet exam']);
});

test.each([
  [
    12345,
    'C172 · HL7\n\nA leased aircraft was automatically returned because the balance was insufficient to pay the lease renewal fee.\n\nRequired lease renewal fee: $12,345',
  ],
  [
    -1,
    'C172 · HL7\n\nA leased aircraft was automatically returned because the balance was insufficient to pay the lease renewal fee.',
  ],
])(
  "one mail tells the player that a lease has ended because its renewal wasn't paid (renewal fee: %d dollars)",
  (required_fee, body) => {
    speakIn('en');
    const notice = resolveLeaseReturnNotice(db, 7, 'a1', { aircraft_name: 'C172', registration: 'HL7', required_fee });
    const project = (eventId: number) =>
      projectLeaseReturnNotification(db, { ...notice, eventId }, box.emailEmployeeJapaneseName);
    expect([project(7), project(7)]).toEqual([true, false]);
    expect(readAll()).toEqual([]);

    db.exec("UPDATE hired_employees SET role = 'HR' WHERE hired_id = 2");
    expect([project(7), project(8), project(8)]).toEqual([false, true, false]);
    expect(readAll()).toMatchObject([{ type: 'SYSTEM', from_name: 'Ann', body, auto_delete: 0 }]);
  },
);

const translations = {
  ko: { subject: '점검', body: '내일' },
  en: { subject: 'Service', body: 'Tomorrow' },
  ja: { subject: '点検', body: '明日' },
};
const notice = {
  campaign_id: '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c01',
  subject: 'Original',
  body: 'Text',
  special_amount: 0,
  category: 'NOTICE',
  translations,
  created_at: '2026-01-02T03:04:05Z',
  claimed_at: null,
};
const reward = {
  ...notice,
  campaign_id: '1b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c01',
  special_amount: 5,
  category: undefined,
  translations: undefined,
};

test.each([
  ['ko', '점검', 'Wingloom 운영팀'],
  ['fr', '점검', 'Wingloom 운영팀'],
  ['en', 'Service', 'Wingloom Team'],
  ['ja', '点検', 'Wingloom 運営チーム'],
])(
  "a mail from the server is shown in the player's language if it contains translations (language setting: %s)",
  (language, subject, from_name) => {
    speakIn(language);
    projectRewardMails(db, [notice, reward], 'Reward Mail');
    expect(readAll()).toMatchObject([
      { type: 'REWARD', subject: 'Original', from_name: 'Reward Mail', attached_special_currency: 5 },
      { type: 'NOTICE', subject, from_name },
    ]);
  },
);

test('a reward mail can be deleted only after the player has claimed the reward', () => {
  const claimed_at = '2026-01-03T00:00:00Z';
  const deleteAll = () => readAll().map(({ id }) => (box.handlers['emails:delete'](id) as { changes: number }).changes);
  projectRewardMails(db, [notice, reward], 'Reward Mail');
  expect(deleteAll()).toEqual([0, 1]);
  projectRewardMails(db, [notice, { ...reward, claimed_at }], 'Reward Mail');
  projectRewardMails(db, [reward], 'Reward Mail');
  expect(readAll()).toMatchObject([{ claimed_at }]);
  expect(deleteAll()).toEqual([1]);
  projectRewardMails(db, [notice, { ...reward, claimed_at }], 'Reward Mail');
  expect(readAll()).toEqual([]);
});

test.each([
  ['no `claimed_at` field', { claimed_at: undefined }],
  ['neither currency nor translations', { translations: undefined }],
  ['a blank translation', { translations: { ...translations, ja: { subject: ' ', body: '明日' } } }],
  ['a reward of half a coin', { special_amount: 0.5 }],
  ['an unknown category', { category: 'SPAM' }],
  ['an invalid campaign id', { campaign_id: '0b0e7a52-9c1c-1f0e-8a53-6a0f1f1d2c01' }],
])("if one mail from the server is invalid, the server's whole list of mails is refused (a mail with %s)", (_what, changes) => {
  expect(() => projectRewardMails(db, [reward, { ...notice, ...changes }], '')).toThrow('REWARD_MAIL_RESPONSE_INVALID');
  expect(readAll()).toEqual([]);
});
