/** The texts of dialogs and settings that belong to no single screen. */
import type { TextTable } from '../findText.ts';

export const dialogs = {
  app_back_main: { ko: '← 뒤로', en: '← Back', ja: '← 戻る' },
  app_part_failed: {
    ko: '이 부분을 표시하지 못했습니다. 진행 상황은 저장되어 있습니다.',
    en: 'This section could not be displayed. Your progress is saved.',
    ja: 'この部分を表示できませんでした。進行状況は保存されています。',
  },
  app_part_retry: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  app_hub_setup_title: { ko: '허브 공항 지정', en: 'Set Your Hub Airport', ja: 'ハブ空港の指定' },
  app_hub_setup_desc: {
    ko: '회사의 거점이 될 허브 공항을 정해 주세요.',
    en: 'Choose the airport your company will call home.',
    ja: '会社の拠点となるハブ空港を決めてください。',
  },
  app_hub_setup_desc2: {
    ko: 'Small 또는 Medium 공항의 ICAO 코드를 입력하세요.',
    en: 'Enter the ICAO code of a Small or Medium airport.',
    ja: 'SmallまたはMedium空港のICAOコードを入力してください。',
  },
  app_hub_search_ph: { ko: 'ICAO 코드 (예: RKSS)', en: 'ICAO code (e.g. RKSS)', ja: 'ICAOコード（例: RKSS）' },
  app_hub_searching: { ko: '...', en: '...', ja: '...' },
  app_hub_search_btn: { ko: '검색', en: 'Search', ja: '検索' },
  app_hub_not_found: { ko: '공항을 찾을 수 없습니다.', en: 'Airport not found.', ja: '空港が見つかりません。' },
  app_hub_type_small_ok: {
    ko: '✓ 허브로 지정할 수 있는 공항입니다.',
    en: '✓ This airport can be your hub.',
    ja: '✓ ハブに指定できる空港です。',
  },
  app_hub_type_err: {
    ko: '⚠ Small 또는 Medium 공항만 허브로 지정할 수 있습니다.',
    en: '⚠ Only Small or Medium airports can be set as hub.',
    ja: '⚠ SmallまたはMedium空港のみハブに指定できます。',
  },
  app_hub_confirm_btn: { ko: '허브로 지정', en: 'Set as Hub', ja: 'ハブに指定' },
  app_data_sync_loading: {
    ko: '회사 데이터를 동기화하는 중...',
    en: 'Syncing your company data...',
    ja: '会社データを同期中...',
  },
  app_levelup_desc: {
    ko: '새로운 레벨에 도달했습니다.\n계속해서 하늘을 누비세요!',
    en: 'You reached a new level.\nKeep flying the skies!',
    ja: '新しいレベルに到達しました。\nこれからも空を駆け巡りましょう！',
  },
  app_levelup_skill: { ko: '🔓 새 스킬 해금', en: '🔓 New Skill Unlocked', ja: '🔓 新スキル解放' },
  app_levelup_check_ride: {
    ko: '📋 체크라이드 응시 가능',
    en: '📋 Check Ride Now Available',
    ja: '📋 チェックライド受験可能',
  },
  app_levelup_check_ride_hint: {
    ko: '내 정보에서 응시할 수 있습니다.',
    en: 'You can apply from My Info.',
    ja: 'マイ情報から受験できます。',
  },
  app_levelup_confirm: { ko: '확인', en: 'OK', ja: 'OK' },
  app_settings_title: { ko: '설정', en: 'Settings', ja: '設定' },
  app_settings_screen: { ko: '화면 크기', en: 'Window Size', ja: '画面サイズ' },
  app_settings_theme: { ko: '테마', en: 'Theme', ja: 'テーマ' },
  app_settings_bgm: { ko: '배경 음악', en: 'Music', ja: 'BGM' },
  app_settings_bgm_flight_mute: { ko: '비행 중 배경 음악 끄기', en: 'Mute music during flights', ja: '飛行中はBGMをオフ' },
  app_settings_bgm_land: { ko: '착륙 음악만 재생', en: 'Landing music only', ja: '着陸時の音楽のみ' },
  app_settings_bgm_desc: {
    ko: '배경 음악은 끄고, 착륙하는 순간의 음악만 들려줍니다.',
    en: 'No background music. Only the touchdown music plays.',
    ja: 'BGMは流さず、接地した瞬間の音楽だけを再生します。',
  },
  app_settings_sfx: { ko: '효과음', en: 'Sound Effects', ja: '効果音' },
  app_settings_lang: { ko: '언어', en: 'Language', ja: '言語' },
  app_settings_game: { ko: '게임', en: 'Game', ja: 'ゲーム' },
  app_settings_main_menu: { ko: '메인 메뉴로', en: 'Main Menu', ja: 'メインメニューへ' },
  app_settings_quit: { ko: '게임 종료', en: 'Quit Game', ja: 'ゲームを終了' },
  app_lang_notice: {
    ko: '언어 변경 시 재시작이 필요합니다.',
    en: 'A restart is required to apply the language change.',
    ja: '言語変更を適用するには再起動が必要です。',
  },
  app_lang_notice_ok: { ko: '확인', en: 'OK', ja: 'OK' },
  app_quit_confirm_title: { ko: '게임을 종료하시겠습니까?', en: 'Quit the game?', ja: 'ゲームを終了しますか？' },
  app_quit_confirm_desc: {
    ko: '진행 상황은 자동으로 저장됩니다.',
    en: 'Your progress is saved automatically.',
    ja: '進行状況は自動で保存されます。',
  },
  app_quit_in_flight: {
    ko: '게임에서 이륙과 착륙이 모두 확인되어야 비행이 인정됩니다. 이륙 후 목적지에 착륙하기 전에 나가시면 10분 안에 돌아와 주세요.',
    en: 'Your flight counts only if the game sees both takeoff and landing. If you leave after takeoff but before landing at your destination, be back within 10 minutes.',
    ja: '離陸と着陸の両方をゲームで確認できないと、フライトは認められません。離陸後、目的地に着陸する前に離れる場合は、10分以内に戻ってください。',
  },
  app_quit_confirm_ok: { ko: '종료', en: 'Quit', ja: '終了' },
  // The buttons of the menu are pictures with English words, so "New Game" isn't translated.
  app_company_given_up: {
    ko: '게임 서버에 이 회사가 더 이상 없어 이어 갈 수 없습니다. New Game에서 새 회사를 시작해 주세요.',
    en: 'This company no longer exists on the game server, so it cannot continue. Choose New Game to found another one.',
    ja: 'この会社はゲームサーバーにもう存在しないため、続けることはできません。New Gameで新しい会社を始めてください。',
  },
  app_hire_alert_msg: {
    ko: '직원을 모집하려면 먼저 사무실에 운영 담당자를 배치해 주세요.',
    en: 'An HR staff member must be assigned to the office.',
    ja: '募集するには、オフィスに運営担当を配置してください。',
  },
  app_hire_alert_ok: { ko: '확인', en: 'OK', ja: 'OK' },
  app_email_settle_from: { ko: '회계팀', en: 'Accounting', ja: '経理部' },
  app_email_settle_subject: { ko: '주간 정산 완료 🧾', en: 'Weekly Settlement Complete 🧾', ja: '週間精算完了 🧾' },
  app_email_settle_body: {
    ko: '이번 주 정산 내역을 보내 드립니다! 💸\n\n📋 지출 내역\n  공항 이용료: ${landing}\n  조명료: ${lighting}\n  주기료: ${parking}\n  사무실 임대료: ${rent}\n  직원 급여: ${salary}\n  대출 이자: ${interest}\n  ─────────────────\n  총 차감액: -${total}\n\n잔액에서 자동으로 차감되었습니다.\n이번 주도 수고 많으셨습니다! ✈\uFE0F',
    en: 'Here is your weekly settlement report! 💸\n\n📋 Expenses\n  Airport Usage Fee: ${landing}\n  Lighting Fee: ${lighting}\n  Parking Fee: ${parking}\n  Office Rent: ${rent}\n  Staff Salaries: ${salary}\n  Loan Interest: ${interest}\n  ─────────────────\n  Total Deducted: -${total}\n\nAutomatically deducted from your balance.\nGreat work this week! ✈\uFE0F',
    ja: '今週の精算明細をお届けします！💸\n\n📋 支出の内訳\n  空港使用料: ${landing}\n  照明料: ${lighting}\n  駐機料: ${parking}\n  オフィス賃料: ${rent}\n  スタッフ給与: ${salary}\n  ローン利息: ${interest}\n  ─────────────────\n  差引合計: -${total}\n\n残高から自動で差し引かれました。\n今週もお疲れさまでした！✈\uFE0F',
  },
} satisfies TextTable;
