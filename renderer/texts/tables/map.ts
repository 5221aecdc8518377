/** The map: airports, travelling, other players in the air. */
import type { Texts } from '../lookUp.ts';

export const map = {
  map_search_placeholder: { ko: 'ICAO code', en: 'ICAO code', ja: 'ICAO code' },
  map_search_go: { ko: 'GO', en: 'GO', ja: 'GO' },
  map_legend_hub: { ko: '허브 공항 {n}개', en: 'Hub ({n})', ja: 'ハブ空港 {n}個' },
  map_toast_moved: { ko: '으로 이동 완료', en: ' — moved', ja: 'へ移動完了' },
  map_toast_blocked: {
    ko: '해당 지역은 이동이 불가합니다.',
    en: 'This region is not accessible.',
    ja: 'この地域へは移動できません。',
  },
  map_move_no_balance: { ko: '잔액 부족', en: 'Insufficient Balance', ja: '残高不足' },
  map_confirm_move_to: { ko: '으로', en: '', ja: 'へ' },
  map_confirm_with_ac: { ko: '과 함께 ', en: ' with ', ja: 'と一緒に' },
  map_move_pending: { ko: '이동 요청 중', en: 'Move request in progress', ja: '移動をリクエスト中' },
  map_ai_eta: { ko: '도착까지 {t}', en: 'ETE {t}', ja: '到着まで {t}' },
  map_cur_location: { ko: '현재 위치: {icao}', en: 'Current Location: {icao}', ja: '現在地: {icao}' },
  map_hub_airport: { ko: '허브 공항: {icao}', en: 'Hub Airport: {icao}', ja: 'ハブ空港: {icao}' },
  map_my_aircraft: { ko: '내 항공기: {name}', en: 'My Aircraft: {name}', ja: 'マイ機体: {name}' },
  map_live_users: { ko: 'LIVE USERS', en: 'LIVE USERS', ja: 'LIVE USERS' },
  map_live_ferry: { ko: '기체 이동', en: 'Ferry flight', ja: '機体移送' },
  map_not_found: { ko: '찾을 수 없음', en: 'Not found', ja: '見つかりません' },
} satisfies Texts;
