/** The staff, and the mails about their progress. */
import type { Texts } from '../lookUp.ts';

export const staff = {
  stf_overdue_months: { ko: '연체 {n}개월', en: '{n}mo overdue', ja: '{n}ヶ月滞納' },
  stf_section_status: { ko: '현황', en: 'Status', ja: '状況' },
  stf_label_status: { ko: '상태', en: 'Status', ja: 'ステータス' },
  stf_days_worked: { ko: '({n}일)', en: '({n} days)', ja: '({n}日)' },
  stf_overdue_title: { ko: '주급 {n}개월 연체', en: 'Salary {n}mo overdue', ja: '給与 {n}ヶ月滞納' },
  stf_overdue_penalty: {
    ko: '충성도 -{n}/월 페널티 적용 중',
    en: 'Loyalty -{n}/mo penalty active',
    ja: '忠誠度 -{n}/月 ペナルティ中',
  },
  stf_resign_risk_extra: { ko: ' · 퇴사 위험 증가', en: ' · Resignation risk rising', ja: ' · 退職リスク上昇' },
  stf_section_skills: { ko: '스킬 ({n}개)', en: 'Skills ({n})', ja: 'スキル ({n}個)' },
  stf_bonus_pay_desc: {
    ko: '${amt} 지급 → 충성도 +{loyalty}',
    en: '${amt} → Loyalty +{loyalty}',
    ja: '${amt} 支給 → 忠誠度 +{loyalty}',
  },
  stf_fire_hr_limit: {
    ko: '운영 담당자는 최소 1명을 유지해야 합니다.',
    en: 'You must retain at least one operations staff member.',
    ja: 'HR担当者は最低1名維持が必要です。',
  },
  stf_fire_warning: { ko: '계약금은 환급되지 않습니다.', en: 'Contract fee is non-refundable.', ja: '契約金は返金されません。' },
  stf_fire_failed: {
    ko: '서버에서 해고를 확정하지 못했습니다. 다시 시도해주세요.',
    en: 'The server could not confirm the dismissal. Please try again.',
    ja: 'サーバーで解雇を確定できませんでした。もう一度お試しください。',
  },
  stf_status_unassigned: { ko: '미배치', en: 'Unassigned', ja: '未配置' },
  stf_status_assigned: { ko: '배치됨', en: 'Assigned', ja: '配置済み' },
  stf_status_strike: { ko: '태업중', en: 'Strike', ja: 'ストライキ中' },
  stf_header_total: { ko: '총 {n}명 재직 중', en: '{n} staff employed', ja: '{n}名在籍中' },
  stf_fire_pre: { ko: '', en: 'Fire ', ja: '' },
  stf_fire_suf: { ko: '을(를) 해고하시겠습니까?', en: '?', ja: 'を解雇しますか?' },
  stf_email_levelup_subject: {
    ko: '[{name}] Lv.{level} 달성{suffix}',
    en: '[{name}] Lv.{level} Reached{suffix}',
    ja: '[{name}] Lv.{level} 達成{suffix}',
  },
  stf_email_levelup_suffix: { ko: ' ({n}레벨 상승)', en: ' (+{n} levels)', ja: ' (+{n}レベル)' },
  stf_email_levelup_batch_subject: { ko: '직원 {n}명 레벨업', en: '{n} Staff Leveled Up', ja: '職員{n}名レベルアップ' },
  stf_email_levelup_batch_line: {
    ko: '{name} {grade} Lv.{prev} → Lv.{level}',
    en: '{name} {grade} Lv.{prev} → Lv.{level}',
    ja: '{name} {grade} Lv.{prev} → Lv.{level}',
  },
  stf_email_levelup_batch_footer: { ko: '— {from}', en: '— {from}', ja: '— {from}' },
  stf_email_rating_subject: {
    ko: '[{name}] 레이팅 향상 🏅',
    en: '[{name}] Rating Upgraded 🏅',
    ja: '[{name}] レーティング向上 🏅',
  },
  stf_email_rating_batch_subject: {
    ko: '직원 {n}명 레이팅 향상',
    en: '{n} Staff Ratings Upgraded',
    ja: '職員{n}名レーティング向上',
  },
  stf_email_rating_batch_line: {
    ko: '{name} {role} {prev} → {next}',
    en: '{name} ({role}) {prev} → {next}',
    ja: '{name}（{role}） {prev} → {next}',
  },
  stf_email_rating_batch_footer: { ko: '— {from}', en: '— {from}', ja: '— {from}' },
} satisfies Texts;
