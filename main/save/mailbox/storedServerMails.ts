/** Stores the notices and rewards that the server sends by mail, and shows them in the player's language. */
import type { Database } from 'better-sqlite3';
import type { Language } from '../../../rules/records/columnTypes.ts';
import type { EmailRow } from '../../../rules/records/mail.ts';
import { anything, parseAndCheckJson } from '../../../rules/valueShapes.ts';
import { fieldsOf, textOrEmpty } from '../../readUntypedValues.ts';
import { readMailLanguage, toMailLanguage } from './mailTexts.ts';

const categories = ['NOTICE', 'MAINTENANCE', 'EVENT', 'REWARD'] as const;

interface RewardMail {
  readonly campaign_id: string;
  readonly subject: string;
  readonly body: string;
  /** The miles that the player can claim. 0 for a notice. */
  readonly special_amount: number;
  readonly category?: (typeof categories)[number];
  readonly translations?: object;
  readonly created_at: string;
  readonly claimed_at: string | null;
}

const rewardTeam = { ko: '보상 우편', en: 'Reward Mail', ja: '報酬メール' } satisfies Record<Language, string>;

export const rewardMailSender = (db: Database): string => rewardTeam[readMailLanguage(db)];

/** Stores all mails or none. Throws when one of them is invalid. */
export const projectRewardMails = (db: Database, mails: unknown, sender: string): void => {
  validateRewardMails(mails);
  db.transaction(() => {
    for (const mail of mails) writeTrustedRewardEmail(db, mail, sender);
  })();
};

/** Adds or updates a mail. Doesn't add notices that the player has deleted, or rewards that are claimed already. */
const writeTrustedRewardEmail = (db: Database, mail: RewardMail, sender: string): void => {
  const row = {
    type: mail.category ?? 'REWARD',
    from_name: sender,
    subject: mail.subject,
    body: mail.body,
    created_at: mail.created_at,
    campaign_id: mail.campaign_id,
    special_amount: mail.special_amount,
    claimed_at: mail.claimed_at || null,
    translations: mail.translations ? JSON.stringify(mail.translations) : null,
  };
  if (!row.claimed_at) {
    db.prepare(
      `INSERT INTO emails (type, from_name, subject, body, auto_delete, created_at, server_reward_mail_id,
         attached_special_currency, server_mail_translations)
       SELECT @type, @from_name, @subject, @body, 0, @created_at, @campaign_id, @special_amount, @translations
       WHERE NOT EXISTS (SELECT 1 FROM deleted_server_notices WHERE campaign_id = @campaign_id)
       ON CONFLICT (server_reward_mail_id) DO NOTHING`,
    ).run(row);
  }
  db.prepare(
    `UPDATE emails SET type = @type, from_name = @from_name, subject = @subject, body = @body, auto_delete = 0,
       attached_special_currency = @special_amount, server_mail_translations = @translations,
       claimed_at = COALESCE(claimed_at, @claimed_at)
     WHERE server_reward_mail_id = @campaign_id`,
  ).run(row);
};

export const validateRewardMails: (raw: unknown) => asserts raw is readonly RewardMail[] = (raw) => {
  if (!Array.isArray(raw) || !raw.every(isRewardMail)) throw new Error('REWARD_MAIL_RESPONSE_INVALID');
};

const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

export const isServerMailId = (raw: unknown): raw is string => typeof raw === 'string' && UUID_V4.test(raw);

const isRewardMail = (raw: unknown): boolean => {
  const { campaign_id, subject, body, special_amount, category, translations, created_at, claimed_at } = fieldsOf(raw);
  return (
    isServerMailId(campaign_id) &&
    [subject, body, created_at].every((text) => typeof text === 'string') &&
    Number.isSafeInteger(special_amount) &&
    Number(special_amount) >= 0 &&
    (category === undefined || (categories as readonly unknown[]).includes(category)) &&
    (translations === undefined ? Number(special_amount) > 0 : isTranslated(translations)) &&
    (claimed_at === null || typeof claimed_at === 'string')
  );
};

/** The languages that each server mail must contain. If the game gets more languages, older mails won't contain them. */
const firstLanguages = ['ko', 'en', 'ja'] as const;

/** Returns the mail's subject and text in this language, or null when one of them is missing. */
const translationOf = (translations: unknown, language: Language) => {
  const fields = fieldsOf(fieldsOf(translations)[language]);
  const [subject, body] = [textOrEmpty(fields.subject), textOrEmpty(fields.body)];
  return subject.trim() && body.trim() ? { subject, body } : null;
};

const isTranslated = (translations: unknown): boolean =>
  firstLanguages.every((language) => translationOf(translations, language) !== null);

const teamNames: Readonly<Record<Language, string>> = {
  ko: 'Wingloom 운영팀',
  en: 'Wingloom Team',
  ja: 'Wingloom 運営チーム',
};

/** Returns the mails in the player's language. The save keeps all translations, in case the language changes. */
export const localizeServerEmails = (rows: readonly EmailRow[], language: unknown): EmailRow[] => {
  const shown = toMailLanguage(language);
  return rows.map((row) => {
    const translations = row.server_reward_mail_id ? parseAndCheckJson(row.server_mail_translations, anything) : null;
    // A mail that lacks one of the `firstLanguages` is shown as the server wrote it.
    if (!isTranslated(translations)) return row;
    const translation = translationOf(translations, shown) ?? translationOf(translations, 'en');
    return { ...row, ...translation, from_name: teamNames[shown] };
  });
};
