/** The texts about the connection to the simulator, and the aircraft loaded there. */
import type { TextTable } from '../findText.ts';

export const simulator = {
  aircraft_identity_scanning: {
    ko: '항공기 정보를 확인하고 있습니다.',
    en: 'Checking aircraft information.',
    ja: '機体情報を確認しています。',
  },
  aircraft_identity_waiting: {
    ko: '항공기 정보를 기다리고 있습니다.',
    en: 'Waiting for aircraft information.',
    ja: '機体情報を待っています。',
  },
  aircraft_identity_unrecognized: {
    ko: '현재 선택한 기체를 인식할 수 없습니다.',
    en: 'The currently selected aircraft could not be recognized.',
    ja: '現在選択されている機体を認識できません。',
  },
  aircraft_identity_conflict: {
    ko: '항공기 식별 정보가 충돌해 기종을 확인할 수 없습니다.',
    en: 'Conflicting aircraft information prevents identification.',
    ja: '機体情報が競合しているため機種を確認できません。',
  },
  sim_data_stale: {
    ko: '비행 데이터 수신이 중단됐습니다.',
    en: 'Flight data is no longer being received.',
    ja: '飛行データの受信が停止しています。',
  },
  sim_connection_lost: { ko: 'MSFS 연결이 끊겼습니다.', en: 'The MSFS connection was lost.', ja: 'MSFSとの接続が切れました。' },
  sim_connection_consequence: {
    ko: '재연결을 시도하고 있습니다. 10분간 데이터 수신이 확인되지 않으면 의뢰에 실패합니다.',
    en: 'Attempting to reconnect. The mission fails after 10 minutes without confirmed data reception.',
    ja: '再接続を試みています。データの受信を10分間確認できない場合、依頼は失敗となります。',
  },
  sim_connection_uncounted: {
    ko: '재연결을 시도하고 있습니다. 다시 연결될 때까지의 이착륙은 인정되지 않습니다.',
    en: 'Attempting to reconnect. Takeoffs and landings do not count until then.',
    ja: '再接続を試みています。再び接続されるまでの離着陸は認められません。',
  },
} satisfies TextTable;
