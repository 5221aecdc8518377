/** The board of global contracts, which all players share. */
import type { Texts } from '../lookUp.ts';

export const contracts = {
  cmp_abandon_fail_title: { ko: '계약 반환 실패', en: 'Contract Return Failed', ja: '契約の返却に失敗' },
  cmp_departure_timeout: {
    ko: '30분간 출발하지 않아 의뢰가 자동 취소됩니다.',
    en: 'The contract is automatically canceled because departure did not begin within 30 minutes.',
    ja: '30分以内に出発しなかったため、依頼は自動的にキャンセルされます。',
  },
  cmp_load_failed: {
    ko: '목록을 불러오지 못했습니다 ({code})',
    en: 'Could not load contracts ({code})',
    ja: '契約を読み込めませんでした ({code})',
  },
  cmp_unavailable: { ko: '수주 불가', en: 'Unavailable', ja: '受注不可' },
  cmp_claimed_by: {
    ko: '{company} · {name} 님이 수주했습니다',
    en: 'Claimed by {company} · {name}',
    ja: '{company} · {name} が受注しました',
  },
  cmp_dep_travel: {
    ko: '현재 위치에서 DEP까지: {distance} NM · 기체 동반 이동료 ${cost}',
    en: 'To DEP from your current location: {distance} NM · travel fee with aircraft ${cost}',
    ja: '現在地からDEPまで: {distance} NM · 機体と移動する費用 ${cost}',
  },
  cmp_reason_airport: { ko: '공항 등급 비호환', en: 'Incompatible Airport Size', ja: '空港規模非対応' },
  cmp_claim_failed: { ko: '수주에 실패했습니다 ({code})', en: 'Claim failed ({code})', ja: '受注に失敗しました ({code})' },
  cmp_scenario_payload_pax: {
    ko: '{subject_name} {required_pax}명',
    en: '{subject_name} / {required_pax} passengers',
    ja: '{subject_name} {required_pax}名',
  },
  cmp_scenario_payload_cargo: {
    ko: '{cargo_owner_name} / {cargo_type} / {required_cargo_kg}kg',
    en: '{cargo_owner_name} / {cargo_type} / {required_cargo_kg}kg',
    ja: '{cargo_owner_name} / {cargo_type} / {required_cargo_kg}kg',
  },
  cmp_scenario_fallback: {
    ko: '출발지와 목적지가 지정된 단발성 운송 요청입니다.\n계약 조건에 맞춰 안전하게 운항해 주세요.',
    en: 'A one-time transport flight is required between the designated departure and destination.\nOperate safely under the contract conditions.',
    ja: '出発地と目的地を指定した単発輸送便の依頼です。\n契約条件に従い、安全に運航してください。',
  },
  cmp_scenario_fallback_pax: {
    ko: '단발성 승객 운송 요청입니다.\n계약 인원을 출발지에서 목적지까지 안전하게 수송해 주세요.',
    en: 'A one-time passenger flight is required.\nTransport the contracted passengers safely from departure to destination.',
    ja: '乗客を運ぶ単発便の依頼です。\n契約人数を出発地から目的地まで安全に輸送してください。',
  },
  cmp_scenario_fallback_cargo: {
    ko: '출발지에서 목적지까지의 단발성 화물 운송 요청입니다.\n계약에 지정된 화물을 안전하게 운송해 주세요.',
    en: 'A one-time cargo flight is required from departure to destination.\nTransport the contracted cargo safely.',
    ja: '出発地と目的地を指定した単発貨物便の依頼です。\n契約で指定された貨物を安全に輸送してください。',
  },
  cmp_scenario_fallback_vip: {
    ko: '중요 고객을 위한 비공개 이동편 요청입니다.\n일정과 보안을 지키며 목적지까지 안전하게 수송해 주세요.',
    en: 'A private flight is required for an important guest.\nMaintain the schedule and security while transporting them safely to the destination.',
    ja: '重要顧客のための非公開移動便の依頼です。\nセキュリティに配慮し、予定どおり目的地まで輸送してください。',
  },
  cmp_scenario_fallback_charter: {
    ko: '일정에 맞춘 단발성 전세편 요청입니다.\n계약 인원을 출발지에서 목적지까지 안전하게 수송해 주세요.',
    en: 'A one-time charter flight is required for a fixed schedule.\nTransport the contracted passengers safely from departure to destination.',
    ja: '指定日程に合わせた単発チャーター便の依頼です。\n契約人数を出発地から目的地まで安全に輸送してください。',
  },
  cmp_filter_multi_piston: { ko: 'M.PISTON', en: 'M.PISTON', ja: 'M.PISTON' },
  cmp_filter_turboprop: { ko: 'T.PROP', en: 'T.PROP', ja: 'T.PROP' },
  cmp_filter_jet: { ko: 'JET', en: 'JET', ja: 'JET' },
  cmp_filter_airliner: { ko: 'AIRLINER', en: 'AIRLINER', ja: 'AIRLINER' },
} satisfies Texts;
