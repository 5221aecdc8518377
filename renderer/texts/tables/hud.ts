/** The bar at the top. */
import type { Texts } from '../lookUp.ts';

export const hud = {
  hud_aircraft_unit: { ko: '대', en: '', ja: '機' },
  hud_event_xp: { ko: '의뢰 경험치 {mult} 이벤트', en: 'Mission XP {mult} event', ja: '依頼経験値 {mult} イベント' },
  hud_event_cash: {
    ko: '의뢰 현금 보상 {mult} 이벤트 (보유 잔액은 유지)',
    en: 'Mission cash rewards {mult} event (balance unchanged)',
    ja: '依頼現金報酬 {mult} イベント（保有残高はそのまま）',
  },
  hud_sim_checking: { ko: '확인 중', en: 'Checking', ja: '確認中' },
  hud_sim_bridge_lost: { ko: '연결 프로그램 끊김', en: 'Bridge disconnected', ja: '接続プログラム切断' },
  hud_sim_lost: { ko: 'MSFS 연결 끊김', en: 'MSFS disconnected', ja: 'MSFS切断' },
  hud_sim_data_waiting: { ko: '데이터 대기', en: 'Awaiting data', ja: 'データ待機' },
  hud_sim_data_stale: { ko: '수신 중단', en: 'Data interrupted', ja: '受信停止' },
  hud_sim_invalid: { ko: '데이터 오류', en: 'Invalid data', ja: 'データ異常' },
  hud_sim_waiting: { ko: '대기 중', en: 'Waiting', ja: '待機中' },
  hud_server_offline_hint: {
    ko: 'Wingloom 서버에 일시적으로 연결할 수 없습니다. 서버가 필요한 기능은 지금 실패할 수 있습니다.',
    en: 'Temporarily unable to reach the Wingloom server. Features that need the server may fail right now.',
    ja: 'Wingloomサーバーに一時的に接続できません。サーバー接続が必要な機能は、一時的に利用できない場合があります。',
  },
  hud_pending_settlement: { ko: '정산 대기', en: 'PENDING', ja: '精算保留' },
  hud_pending_settlement_hint: {
    ko: '아직 서버에 반영되지 못한 비행/시험 결과가 있습니다. 기록은 안전하게 보관 중이며, 서버가 복구되면 자동으로 다시 전송됩니다.',
    en: 'A flight or check ride result has not been confirmed by the server yet. It is safely stored and will be resent automatically once the server is back.',
    ja: 'まだサーバーに反映されていないフライトまたは試験の結果があります。記録は安全に保管されており、サーバー復旧後に自動で再送信されます。',
  },
  hud_sim_rate: { ko: '심 배속 {rate}', en: 'Simulation rate {rate}', ja: 'シミュレーション速度 {rate}' },
  hud_sim_rate_label: { ko: 'SIM RATE', en: 'SIM RATE', ja: 'SIM RATE' },
} satisfies Texts;
