/** Mails about ratings, worn airframes and due maintenance. */
import type { Texts } from '../lookUp.ts';

export const mails = {
  life_depleted_email_subject: {
    ko: '[동작불능] {name} 잔여 수명 소진',
    en: '[Grounded] {name} — remaining life depleted',
    ja: '【運航不能】{name} 寿命に達しました',
  },
  player_email_rating_subject: {
    ko: '[레이팅 인증] {rating} 체크라이드 합격',
    en: '[Rating Certified] {rating} Check Ride Passed',
    ja: '【レーティング認定】{rating}チェックライド合格',
  },
  pr_email_checkride_subject: {
    ko: '[레이팅 시험 안내] {rating} 레이팅 시험 응시 가능',
    en: '[Rating Exam] {rating} Rating Exam Available',
    ja: '[レーティング試験] {rating} 試験受験可能',
  },
  ai_email_hub_maint_subject: {
    ko: '[허브 복귀] {name} 정비 대기 중',
    en: '[Hub Return] {name} Awaiting Maintenance',
    ja: '[ハブ帰還] {name} 整備待ち',
  },
  ai_email_away_maint_subject: { ko: '[정비 주기 초과] {name}', en: '[Maintenance Overdue] {name}', ja: '{name} 整備期限超過' },
} satisfies Texts;
