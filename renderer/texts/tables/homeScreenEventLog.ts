import type { TextTable } from '../findText.ts';

export const homeScreenEventLog = {
  evlog_font_increase: {
    ko: '상태 메시지 글자 크게',
    en: 'Increase status message text size',
    ja: 'ステータスメッセージの文字を大きく',
  },
  evlog_font_decrease: {
    ko: '상태 메시지 글자 작게',
    en: 'Decrease status message text size',
    ja: 'ステータスメッセージの文字を小さく',
  },
  evlog_dur_hm: { ko: '{h}시간 {m}분', en: '{h}h {m}m', ja: '{h}時間{m}分' },
  evlog_dur_m: { ko: '{m}분', en: '{m}m', ja: '{m}分' },
  evlog_sys_location: { ko: '현재 위치 {ap} · 허브 {hub}', en: 'Location {ap} · Hub {hub}', ja: '現在地 {ap} · ハブ {hub}' },
  evlog_sys_location_nohub: {
    ko: '현재 위치 {ap} · 허브 미설정',
    en: 'Location {ap} · No hub set',
    ja: '現在地 {ap} · ハブ未設定',
  },
  evlog_sys_fleet: {
    ko: '보유 기체 {total}대 — 대기 {idle} · 이동 중 {transit} · 의뢰 수행 중 {mission}',
    en: 'Fleet {total} — idle {idle} · in transit {transit} · on mission {mission}',
    ja: '保有機体 {total}機 — 待機 {idle} · 移動中 {transit} · 依頼遂行中 {mission}',
  },
  evlog_sys_fleet_none: { ko: '보유 기체가 없습니다', en: 'No aircraft in your fleet', ja: '保有機体がありません' },
  evlog_sys_metar_ok: {
    ko: '기상정보 확인 완료 — {icao} {cat}',
    en: 'Weather data OK — {icao} {cat}',
    ja: '気象情報の取得完了 — {icao} {cat}',
  },
  evlog_sys_metar_ok_svc: {
    ko: '기상정보 서비스에 연결했습니다',
    en: 'Connected to the weather service',
    ja: '気象サービスに接続しました',
  },
  evlog_sys_metar_fail: {
    ko: '기상정보 서비스에 연결하지 못했습니다',
    en: 'Could not reach the weather service',
    ja: '気象サービスに接続できませんでした',
  },
  evlog_sys_server_ok: { ko: '서버에 연결했습니다', en: 'Connected to the server', ja: 'サーバーに接続しました' },
  evlog_sys_server_offline: {
    ko: '오프라인 모드 — 로그인하지 않았습니다',
    en: 'Offline mode — not signed in',
    ja: 'オフラインモード — ログインしていません',
  },
  evlog_sys_server_fail: {
    ko: '서버에 연결하지 못했습니다',
    en: 'Could not reach the server',
    ja: 'サーバーに接続できませんでした',
  },
  evlog_sys_own_flight: {
    ko: '내 비행 진행 중 — {from} → {to}',
    en: 'Your flight in progress — {from} → {to}',
    ja: '自分のフライト進行中 — {from} → {to}',
  },
  evlog_transit_ongoing: {
    ko: '{ac} {from} → {to} 이동 중, 도착까지 {dur}',
    en: '{ac} in transit {from} → {to}, arriving in {dur}',
    ja: '{ac} {from} → {to} 移動中、到着まで {dur}',
  },
  evlog_ai_ongoing: {
    ko: '{ac} {from} → {to} 의뢰 수행 중, 도착까지 {dur}',
    en: '{ac} on mission {from} → {to}, arriving in {dur}',
    ja: '{ac} {from} → {to} 依頼遂行中、到着まで {dur}',
  },
  evlog_alert_maint: {
    ko: '{ac} 정비 주기 초과 — 정비가 필요합니다',
    en: '{ac} maintenance overdue — service required',
    ja: '{ac} 整備周期超過 — 整備が必要です',
  },
  evlog_alert_approval: {
    ko: '출항 허가 대기 중인 기체 {n}대',
    en: '{n} aircraft awaiting dispatch approval',
    ja: '出発承認待ちの機体 {n}機',
  },
  // The log recognises the names of a crew by these two words, in any of the languages.
  evlog_role_captain: { ko: '기장', en: 'Capt.', ja: '機長' },
  evlog_role_copilot: { ko: '부기장', en: 'F/O', ja: '副操縦士' },
  evlog_team_pilot: { ko: '운항팀', en: 'Flight Crew', ja: '運航チーム' },
  evlog_team_mechanic: { ko: '정비팀', en: 'Maintenance', ja: '整備チーム' },
  evlog_team_hr: { ko: '운영팀', en: 'Administration', ja: '運営チーム' },
  evlog_team_dispatcher: { ko: '디스패치팀', en: 'Dispatch', ja: 'ディスパッチ' },
  evlog_ai_searching: { ko: '{ac} 의뢰 검색 중...', en: '{ac} searching for a mission...', ja: '{ac} 依頼を検索中...' },
  evlog_ai_search_waiting: {
    ko: '{ac} 현재 수주 가능한 의뢰를 찾지 못했습니다. {minutes}분 후 다시 검색합니다.',
    en: '{ac} could not find an available mission. Searching again in {minutes} minutes.',
    ja: '{ac} 現在受注できる依頼が見つかりませんでした。{minutes}分後に再検索します。',
  },
  evlog_ai_accepted: {
    ko: '{ac} {from} → {to} 의뢰를 수주하고 출항합니다. 예상 소요시간 {dur} · {reward}',
    en: '{ac} accepted a mission {from} → {to} and is departing. ETE {dur} · {reward}',
    ja: '{ac} {from} → {to} の依頼を受注し、出発します。所要時間 {dur} · {reward}',
  },
  evlog_ai_reward_label: { ko: '예상 보상 ${amt}', en: 'Est. reward ${amt}', ja: '予想報酬 ${amt}' },
  evlog_ai_approaching: { ko: '{ac} {to} 접근 중입니다.', en: '{ac} approaching {to}.', ja: '{ac} {to} に接近中です。' },
  evlog_ai_landing: { ko: '{ac} {to} 착륙 중입니다.', en: '{ac} landing at {to}.', ja: '{ac} {to} に着陸中です。' },
  evlog_ai_completed: {
    ko: '{ac} {to} 도착. 보상 ${reward}',
    en: '{ac} arrived at {to}. Reward ${reward}',
    ja: '{ac} {to} に到着。報酬 ${reward}',
  },
  evlog_ai_search_ferry: {
    ko: '{ac} 의뢰 수주를 위해 다른 공항 이동중 ({from} → {to})',
    en: '{ac} is ferrying to another airport to accept a mission ({from} → {to}).',
    ja: '{ac} 依頼を受注するため別の空港へ移動中（{from} → {to}）',
  },
  evlog_ferry_start: {
    ko: '{ac} {from} → {to} 이동을 시작했습니다.',
    en: '{ac} departed {from} → {to}.',
    ja: '{ac} {from} → {to} の移動を開始しました。',
  },
  evlog_ferry_approaching: { ko: '{ac} {to} 접근 중입니다.', en: '{ac} approaching {to}.', ja: '{ac} {to} に接近中です。' },
  evlog_ferry_landing: { ko: '{ac} {to} 착륙 중입니다.', en: '{ac} landing at {to}.', ja: '{ac} {to} に着陸中です。' },
  evlog_ferry_arrived: { ko: '{ac} {to}에 도착했습니다.', en: '{ac} arrived at {to}.', ja: '{ac} {to} に到着しました。' },
  evlog_maint_start: {
    ko: '{ac} 정비를 시작했습니다. 예상 소요시간 {min}분',
    en: '{ac} maintenance started. Estimated {min} min',
    ja: '{ac} 整備を開始しました。予想所要時間 {min}分',
  },
  evlog_maint_complete: { ko: '{ac} 정비가 완료되었습니다.', en: '{ac} maintenance complete.', ja: '{ac} 整備が完了しました。' },
  evlog_maint_cancel: {
    ko: '{ac} 정비를 취소했습니다.',
    en: '{ac} maintenance cancelled.',
    ja: '{ac} 整備をキャンセルしました。',
  },
  evlog_maint_instant: {
    ko: '{ac} 정비를 즉시 완료했습니다.',
    en: '{ac} maintenance completed instantly.',
    ja: '{ac} 整備が即座に完了しました。',
  },
  evlog_maint_ongoing: {
    ko: '{ac} 정비 진행 중 — 남은 시간 {min}분',
    en: '{ac} under maintenance — {min} min remaining',
    ja: '{ac} 整備進行中 — 残り時間 {min}分',
  },
} satisfies TextTable;
