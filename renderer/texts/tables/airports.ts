/** The texts about the simulator's data for an airport, and about reporting an airport whose data is wrong. */
import type { TextTable } from '../findText.ts';

export const airports = {
  afm_title: { ko: 'MSFS 공항 정보', en: 'MSFS Airport Information', ja: 'MSFS空港情報' },
  afm_open: { ko: 'MSFS 공항 정보 보기', en: 'View MSFS airport information', ja: 'MSFS空港情報を見る' },
  afm_loading: { ko: '공항 정보를 불러오는 중…', en: 'Loading airport information…', ja: '空港情報を読み込み中…' },
  afm_failed: {
    ko: '공항 정보를 불러오지 못했습니다.',
    en: 'Could not load airport information.',
    ja: '空港情報を取得できませんでした。',
  },
  afm_start_msfs: { ko: 'MSFS 2024를 실행해 주세요', en: 'Please start MSFS 2024', ja: 'MSFS 2024を起動してください' },
  afm_elevation: { ko: '표고', en: 'Elevation', ja: '標高' },
  afm_transition_level: { ko: 'TL', en: 'TL', ja: 'TL' },
  afm_transition_altitude: { ko: 'TA', en: 'TA', ja: 'TA' },
  afm_runways: { ko: '활주로', en: 'Runways', ja: '滑走路' },
  afm_no_runways: { ko: '활주로 정보 없음', en: 'No runway information', ja: '滑走路情報なし' },
  afm_centerline: { ko: '중심선등', en: 'Centerline Lights', ja: '中心線灯' },
  afm_edge: { ko: '활주로등', en: 'Edge Lights', ja: '滑走路灯' },
  afm_approach_lights: { ko: '진입등', en: 'Approach lights', ja: '進入灯' },
  afm_papi_vasi: { ko: '진입각지시등', en: 'Visual Guidance', ja: '進入角指示灯' },
  afm_no_approaches: { ko: '접근 절차 정보 없음', en: 'No approach information', ja: '進入方式の情報なし' },
  airport_report_title: { ko: 'Report Airport', en: 'Report Airport', ja: 'Report Airport' },
  airport_report_button: { ko: '🚩 Report Airport', en: '🚩 Report Airport', ja: '🚩 Report Airport' },
  airport_report_airport_label: { ko: '신고할 공항 선택', en: 'Select airport to report', ja: '報告する空港を選択' },
  airport_report_dep: { ko: 'DEP', en: 'DEP', ja: 'DEP' },
  airport_report_dest: { ko: 'DEST', en: 'DEST', ja: 'DEST' },
  airport_report_reason_not_found: { ko: '공항이 존재하지 않습니다', en: 'The airport does not exist', ja: '空港が存在しません' },
  airport_report_reason_no_runway: {
    ko: '활주로가 존재하지 않습니다',
    en: 'The runway does not exist',
    ja: '滑走路が存在しません',
  },
  airport_report_reason_no_approach: {
    ko: '출발·도착 절차가 없습니다',
    en: 'No departure or arrival procedures',
    ja: '出発・到着方式がありません',
  },
  airport_report_confirm: { ko: '확인', en: 'Confirm', ja: '確認' },
  airport_report_submitting: { ko: '제출 중...', en: 'Submitting...', ja: '送信中...' },
  airport_report_failed: {
    ko: '신고 제출에 실패했습니다. ({code})',
    en: 'Could not submit the report. ({code})',
    ja: '報告を送信できませんでした。({code})',
  },
} satisfies TextTable;
