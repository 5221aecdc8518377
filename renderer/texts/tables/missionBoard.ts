/** The board of missions at the current airport. */
import type { Texts } from '../lookUp.ts';

export const missionBoard = {
  mls_depart_suffix: { ko: ' 출발', en: ' departing', ja: ' 出発' },
  mls_refresh_avail: {
    ko: '의뢰 목록 새로고침 ({count}/{max})',
    en: 'Refresh contracts ({count}/{max})',
    ja: '依頼リスト更新 ({count}/{max})',
  },
  mls_refresh_used: {
    ko: '오늘 새로고침 횟수 소진 ({count}/{max})',
    en: 'Daily refreshes used ({count}/{max})',
    ja: '本日の更新回数を使い切りました（{count}/{max}）',
  },
  mls_total_prefix: { ko: '총 ', en: '', ja: '計 ' },
  mls_total_suffix: { ko: '개 의뢰', en: ' contracts', ja: '件' },
  mls_hop_unit: { ko: '홉', en: ' hops', ja: 'ホップ' },
  mls_no_balance: { ko: '(잔액 부족)', en: '(insufficient funds)', ja: '(残高不足)' },
  mls_skip_pre: { ko: '차감 후 즉시 ', en: 'Deduct $cost and instantly return to ', ja: 'を差し引き、すぐに' },
  mls_skip_post: { ko: '으로 귀환합니다.', en: '.', ja: 'へ帰還します。' },
  mls_flight_to: { ko: '{icao}행 운항', en: 'Flight to {icao}', ja: '{icao}行き運航' },
  mls_expired: { ko: '만료', en: 'Expired', ja: '期限切れ' },
  mls_rating_exam: { ko: ' 레이팅 시험', en: ' Rating Exam', ja: ' 資格試験' },
  mls_rating_desc: {
    ko: ' 레이팅 취득을 위한 체크라이드 비행입니다.',
    en: ' rating checkride flight.',
    ja: ' 資格取得チェックライド飛行です。',
  },
  mls_local_dispatcher: { ko: ' 디스패처', en: ' Dispatcher', ja: ' ディスパッチャー' },
  mls_rating_locked_hint: {
    ko: '{cat} 레이팅 필요 (내 정보 탭에서 시험 응시)',
    en: '{cat} rating required (take exam in My Info tab)',
    ja: '{cat}レーティングが必要です（マイ情報タブで試験受験）',
  },
} satisfies Texts;
