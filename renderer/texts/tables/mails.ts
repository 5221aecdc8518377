/** The texts of mails about ratings, worn airframes and due maintenance. */
import type { TextTable } from '../findText.ts';

export const mails = {
  life_depleted_email_subject: {
    ko: '[동작불능] {name} 잔여 수명 소진',
    en: '[Grounded] {name} — remaining life depleted',
    ja: '【運航不能】{name} 寿命に達しました',
  },
  // Mails from the company's own staff address the player as the head of the company (대표님, Director, 社長). All other mails address
  // the player as a captain.
  life_depleted_email_body: {
    ko: '안녕하세요, 대표님. {mech}입니다.\n\n{name} ({reg}) 기체가 수명을 다해 더 이상 비행할 수 없습니다. 정비로도 되살릴 수 없는 상태입니다.\n항공기 시장의 매각 화면에서 처분해 주세요.',
    en: 'Hello, Director. {mech} here.\n\n{name} ({reg}) has reached the end of its service life and can no longer fly. Maintenance cannot restore it.\nPlease sell it in the Aircraft Market, under Sell Aircraft.',
    ja: '社長、整備士の{mech}です。\n\n{name}（{reg}）が寿命を迎え、運航不能になりました。整備で回復させることはできません。\n航空機市場の売却画面で手続きをお願いします。',
  },
  player_email_rating_subject: {
    ko: '[레이팅 인증] {rating} 체크라이드 합격',
    en: '[Rating Certified] {rating} Check Ride Passed',
    ja: '【レーティング認定】{rating}チェックライド合格',
  },
  player_email_rating_body: {
    ko: '{name} 기장님,\n\n{rating} 레이팅 체크라이드에 합격하셨습니다.\n\n{prev}  →  {rating}\n\n이제 {rating} 항공기를 운항하실 수 있습니다.\n진심으로 축하드리며, 언제나 안전한 비행을 기원합니다.\n\n— {from}',
    en: 'Captain {name},\n\nYou have passed the {rating} rating check ride.\n\n{prev}  →  {rating}\n\nYou may now operate aircraft of the {rating} class.\nCongratulations, and fly safely.\n\n— {from}',
    ja: '{name}機長\n\n{rating}レーティングのチェックライドに合格されました。\n\n{prev}  →  {rating}\n\nこれより{rating}クラスの航空機を運航できます。\n誠におめでとうございます。今後も安全な飛行をお祈りいたします。\n\n— {from}',
  },
  mail_aviation_authority: { ko: 'WL항공청', en: 'WLAA', ja: 'WL航空局' },
  pr_email_checkride_from: { ko: 'WL항공청', en: 'WLAA', ja: 'WL航空局' },
  pr_email_checkride_subject: {
    ko: '[레이팅 시험 안내] {rating} 레이팅 시험 응시 가능',
    en: '[Rating Exam] {rating} Rating Exam Available',
    ja: '[レーティング試験] {rating} 試験受験可能',
  },
  pr_email_checkride_body: {
    ko: 'Lv.{lv} 달성을 축하합니다!\n\n이제 {rating} 레이팅 시험에 응시할 수 있습니다.\n내 정보 → 조종사 레이팅 → 상세에서 신청하세요.',
    en: 'Congratulations on reaching Lv.{lv}!\n\nYou are now eligible for the {rating} rating exam.\nGo to My Info → Pilot Rating → Details to apply.',
    ja: 'Lv.{lv}到達おめでとうございます！\n\n{rating}レーティング試験を受験できるようになりました。\nマイ情報 → 操縦士レーティング → 詳細からお申し込みください。',
  },
  ai_email_hub_maint_subject: {
    ko: '[허브 복귀] {name} 정비 대기 중',
    en: '[Hub Return] {name} Awaiting Maintenance',
    ja: '[ハブ帰還] {name} 整備待ち',
  },
  ai_email_hub_maint_body: {
    ko: '안녕하세요, 대표님. {mech}입니다.\n\n{pilot} 기장이 {name} 기체와 함께 허브로 복귀했습니다. 정비 주기가 지난 상태입니다.\n격납고에서 정비를 시작해 주세요.',
    en: 'Hello, Director. {mech} here.\n\n{pilot} has brought {name} back to the hub. It is overdue for maintenance.\nPlease start the work in the hangar.',
    ja: '社長、整備士の{mech}です。\n\n{pilot}機長が{name}でハブに帰還しました。整備期限を過ぎています。\n格納庫で整備を開始してください。',
  },
  // In Japanese, the maintenance interval is called 整備周期, and its end 整備期限.
  ai_email_away_maint_subject: { ko: '[정비 주기 초과] {name}', en: '[Maintenance Overdue] {name}', ja: '{name} 整備期限超過' },
  ai_email_away_maint_body: {
    ko: '안녕하세요, 대표님. {mech}입니다.\n\n{airport}에 도착한 {name} 기체가 정비 주기를 초과했습니다.\n안전을 위해 다음 운항을 보류하고 있습니다.\n\n격납고에서 정비를 마친 뒤 다시 출항을 허가해 주세요.',
    en: 'Hello, Director. {mech} here.\n\n{name} has landed at {airport} and is overdue for maintenance.\nFor safety, its next flight is on hold.\n\nPlease have it serviced in the hangar, then authorize it to fly again.',
    ja: '社長、整備士の{mech}です。\n\n{airport}に到着した{name}が、整備期限を超過しました。\n安全のため、次の運航を見合わせています。\n\n格納庫で整備を終えたら、あらためて出発を承認してください。',
  },
} satisfies TextTable;
