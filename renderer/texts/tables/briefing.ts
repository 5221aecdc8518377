/** The briefing of a mission: what it takes, why it is refused, what it pays. */
import type { Texts } from '../lookUp.ts';

export const briefing = {
  mds_sb_mismatch: {
    ko: '⚠\uFE0F SimBrief 경로 불일치 (SB: {dep} → {arr})',
    en: '⚠\uFE0F SimBrief route mismatch (SB: {dep} → {arr})',
    ja: '⚠\uFE0F SimBriefルート不一致 (SB: {dep} → {arr})',
  },
  mds_pax_unit: { ko: '명을 ', en: ' pax to ', ja: '名を' },
  mds_transport_to: { ko: '에 운송하기', en: '', ja: 'に輸送する' },
  mds_sb_no_id_error: {
    ko: '내 정보 탭에서 SimBrief ID를 설정하세요.',
    en: 'Set your SimBrief ID in the My Info tab.',
    ja: 'マイ情報タブでSimBrief IDを設定してください。',
  },
  mds_sb_load_fail: {
    ko: 'SimBrief 플랜 로드 실패',
    en: 'SimBrief plan load failed',
    ja: 'SimBriefプランの読み込みに失敗しました',
  },
  mds_coupon_xp: { ko: '⭐ XP', en: '⭐ XP', ja: '⭐ XP' },
  mds_coupon_fuel_pre: { ko: '연료비 $', en: 'Save $', ja: '燃料費 $' },
  mds_coupon_fuel_mid: { ko: ' 절감 → 최종 −$', en: ' on fuel → Final −$', ja: ' 節約 → 最終 −$' },
  mds_coupon_xp_prev: { ko: 'XP ×{mult} 적용', en: 'XP ×{mult} applied', ja: 'XP ×{mult} 適用' },
  mds_coupon_discount_suffix: { ko: '할인', en: 'off', ja: '割引' },
  mds_checkride_location_mismatch: {
    ko: '출발공항에 있어야 수락할 수 있습니다.\n메인 탭의 Map에서 해당 공항으로 이동하세요.',
    en: 'You must be at the departure airport.\nTravel there using Map in the Main tab.',
    ja: '出発空港にいる必要があります。\nメインタブのMapから該当の空港へ移動してください。',
  },
  mds_notice_start: {
    ko: '📍 출발 공항 반경 {radius}nm 이내에서 의뢰가 시작됩니다.',
    en: '📍 Contract starts within {radius}nm of departure airport.',
    ja: '📍 出発空港の半径{radius}nm以内で依頼が開始されます。',
  },
  mds_notice_end: {
    ko: '🛬 도착 공항 반경 {radius}nm 이내 지상속도 5kt 미만 시 완료됩니다.',
    en: '🛬 To complete the contract, land within {radius} NM of the destination airport and slow to a ground speed below 5 kt.',
    ja: '🛬 到着空港の半径{radius}nm以内に着陸し、地上速度が5kt未満になると完了します。',
  },
  mds_accept_server_failed: {
    ko: '서버가 수락을 거절했습니다 ({code})',
    en: 'The server rejected the acceptance ({code})',
    ja: 'サーバーが受注を拒否しました ({code})',
  },
  mds_err_wrong_location: {
    ko: '출발공항({dep})에 있어야 수락할 수 있습니다. 현재 위치: {at}',
    en: 'You must be at the departure airport ({dep}). Currently at {at}.',
    ja: '出発空港（{dep}）にいる必要があります。現在地: {at}',
  },
  mds_err_location_unknown: {
    ko: '서버가 현재 위치를 확인하지 못했습니다. 잠시 후 다시 시도하세요.',
    en: 'The server could not confirm your location. Please try again shortly.',
    ja: 'サーバーが現在地を確認できませんでした。しばらくしてからもう一度お試しください。',
  },
  mds_err_ac_not_at_dep: {
    ko: '선택한 기체가 출발공항에 없습니다. 현재 기체 위치: {at}',
    en: 'The selected aircraft is not at the departure airport. Aircraft is at {at}.',
    ja: '選択した機体が出発空港にありません。機体の現在地: {at}',
  },
  mds_err_ac_unavailable: {
    ko: '선택한 기체를 지금 사용할 수 없습니다.',
    en: 'The selected aircraft is not available right now.',
    ja: '選択した機体は現在使用できません。',
  },
  mds_err_ac_ineligible: {
    ko: '선택한 기체로는 이 의뢰를 수행할 수 없습니다.',
    en: 'The selected aircraft cannot fly this mission.',
    ja: '選択した機体ではこの依頼を実行できません。',
  },
  mds_err_ac_in_ai: {
    ko: '선택한 기체가 직원 의뢰를 수행 중입니다.',
    en: 'The selected aircraft is on an employee mission.',
    ja: '選択した機体は従業員依頼を実行中です。',
  },
  mds_err_mission_active: {
    ko: '이미 진행 중인 의뢰가 있습니다.',
    en: 'You already have a mission in progress.',
    ja: 'すでに進行中の依頼があります。',
  },
  mds_err_offer_invalid: {
    ko: '의뢰 정보가 만료되었거나 유효하지 않습니다. 목록을 새로고침하세요.',
    en: 'This offer expired or is invalid. Refresh the list.',
    ja: '依頼情報が期限切れか無効です。一覧を更新してください。',
  },
  mds_err_rating_not_next: {
    ko: '지금 응시할 수 있는 레이팅 시험이 아닙니다.',
    en: 'This is not the rating exam you can take right now.',
    ja: '現在受験できるレーティング試験ではありません。',
  },
  mds_err_fee_not_paid: {
    ko: '응시료 납부가 확인되지 않았습니다.',
    en: 'The exam fee has not been confirmed.',
    ja: '受験料の納付が確認できませんでした。',
  },
  mds_err_crew_invalid: {
    ko: '승무원 구성이 올바르지 않습니다.',
    en: 'The crew assignment is not valid.',
    ja: '乗務員の編成が正しくありません。',
  },
  mds_err_crew_in_ai: {
    ko: '승무원이 직원 의뢰를 수행 중입니다.',
    en: 'A crew member is on an employee mission.',
    ja: '乗務員が従業員依頼を実行中です。',
  },
  miss_err_no_aircraft_detail: {
    ko: '배치된 기체가 없습니다.\n회사 메뉴의 항공기 배치에서 본인을 배치하세요.',
    en: 'No aircraft assigned.\nGo to Company → Pilot Assignment to assign yourself.',
    ja: '配置された機体がありません。\n会社 → スタッフ配置 → パイロット配置で、ご自身を機体に配置してください。',
  },
  miss_err_aircraft_nf: {
    ko: '배치된 기체를 찾을 수 없습니다.',
    en: 'Assigned aircraft not found.',
    ja: '配置機材が見つかりません。',
  },
  miss_err_category: {
    ko: '카테고리 불일치 — 내 기체: {a} / 의뢰 필요: {b}',
    en: 'Category mismatch — mine: {a} / required: {b}',
    ja: 'カテゴリ不一致 — 自機: {a} / 依頼必要: {b}',
  },
  miss_err_not_here: {
    ko: '기체가 현재 공항에 없습니다 ({icao} 주기 중)',
    en: 'Aircraft is not at current airport (parked at {icao})',
    ja: '機材が現空港にありません ({icao} 駐機中)',
  },
  miss_err_not_at_departure: {
    ko: '이 의뢰의 출발 공항({icao})에 있지 않습니다',
    en: "You are not at this mission's departure airport ({icao})",
    ja: 'この依頼の出発空港({icao})にいません',
  },
  miss_err_on_air: {
    ko: '현재 비행 중인 기체는 선택할 수 없습니다.',
    en: 'Aircraft currently in flight cannot be selected.',
    ja: '現在飛行中の機材は選択できません。',
  },
  miss_err_checking: { ko: '확인 중...', en: 'Checking...', ja: '確認中...' },
  miss_err_maintenance: { ko: '기체가 정비 중입니다.', en: 'Aircraft is under maintenance.', ja: '機体が整備中です。' },
  miss_err_grounded: {
    ko: '동작불능(잔여 수명 소진) 상태인 기체는 선택할 수 없습니다.',
    en: 'Grounded aircraft (life depleted) cannot be selected.',
    ja: '寿命に達して運航不能になった機体は選択できません。',
  },
  miss_err_range: {
    ko: '항속거리 초과 ({dist}NM > {max}NM)',
    en: 'Range exceeded ({dist}NM > {max}NM)',
    ja: '航続距離超過 ({dist}NM > {max}NM)',
  },
  miss_err_min_distance: {
    ko: '최소 의뢰거리 미달 ({dist}NM < {min}NM)',
    en: 'Below minimum mission distance ({dist}NM < {min}NM)',
    ja: '最小依頼距離未満 ({dist}NM < {min}NM)',
  },
  miss_err_no_pax: {
    ko: '이 기체는 PAX 의뢰를 수행할 수 없습니다.',
    en: 'This aircraft cannot take PAX contracts.',
    ja: 'この機材はPAX依頼に対応していません。',
  },
  miss_err_no_cargo: {
    ko: '이 기체는 화물 의뢰를 수행할 수 없습니다.',
    en: 'This aircraft cannot take cargo contracts.',
    ja: 'この機材は貨物依頼に対応していません。',
  },
  miss_err_no_copilot: {
    ko: '2인 승무원 항공기입니다. 부기장(FO)을 먼저 배치하세요.',
    en: '2-crew aircraft. Assign a First Officer (FO) first.',
    ja: '操縦士2名が必要な機体です。先に副操縦士（FO）を配置してください。',
  },
  reward_region: { ko: '지역 보너스 (+{pct}%)', en: 'Region Bonus (+{pct}%)', ja: '地域ボーナス (+{pct}%)' },
  reward_user_pilot: {
    ko: '유저 기장 보너스 (+{pct}%)',
    en: 'User Captain Bonus (+{pct}%)',
    ja: 'ユーザー機長ボーナス (+{pct}%)',
  },
  reward_ai_captain: { ko: '기장 보너스 (+{pct}%)', en: 'Captain Bonus (+{pct}%)', ja: '機長ボーナス (+{pct}%)' },
  reward_ai_copilot: {
    ko: '{name} 의뢰 보상 보너스 (+{pct}%)',
    en: '{name} Mission Reward Bonus (+{pct}%)',
    ja: '{name} 依頼報酬ボーナス (+{pct}%)',
  },
  reward_dispatcher: {
    ko: '디스패처 보너스 (+{pct}%)',
    en: 'Dispatcher Bonus (+{pct}%)',
    ja: 'ディスパッチャーボーナス (+{pct}%)',
  },
} satisfies Texts;
