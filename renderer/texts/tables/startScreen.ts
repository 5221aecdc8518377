/** The start screen: continue, a new game, the first hub. */
import type { Texts } from '../lookUp.ts';

export const startScreen = {
  ss_reset_failed: {
    ko: '초기화에 실패했습니다. 네트워크를 확인하고 다시 시도해주세요.',
    en: 'Reset failed. Please check your connection and try again.',
    ja: '初期化に失敗しました。接続を確認してもう一度お試しください。',
  },
  ss_recovery_checking: { ko: '확인 중...', en: 'Checking...', ja: '確認中...' },
  ss_recovery_failed: {
    ko: '불러오기에 실패했습니다. 네트워크를 확인하고 다시 시도해주세요.',
    en: 'Failed to load. Check your network and try again.',
    ja: '読み込みに失敗しました。ネットワークを確認して再試行してください。',
  },
  ss_hub_blocked: {
    ko: '⚠\uFE0F 첫 허브공항은 Small · Medium 공항만 사용 가능합니다.',
    en: '⚠\uFE0F First hub must be a Small or Medium airport.',
    ja: '⚠\uFE0F 最初のハブはSmall・Medium空港のみです。',
  },
  ss_hub_confirm_warn: {
    ko: '⚠ 주의 : MSFS 2024에 해당 공항 존재 확인 후 선택하세요',
    en: '⚠ Verify this airport exists in MSFS 2024 before confirming',
    ja: '⚠ MSFS 2024での存在を確認してから選択してください',
  },
  ss_hub_yes: { ko: 'YES', en: 'YES', ja: 'YES' },
  ss_hub_no: { ko: 'NO', en: 'NO', ja: 'NO' },
  ss_err_airline_empty: {
    ko: '항공사 이름을 입력해주세요.',
    en: 'Please enter an airline name.',
    ja: '航空会社名を入力してください。',
  },
  ss_err_airline_long: {
    ko: '항공사 이름은 25자 이내로 입력해주세요.',
    en: 'Airline name must be 25 characters or less.',
    ja: '航空会社名は25文字以内にしてください。',
  },
  ss_err_pilot_empty: { ko: '기장 이름을 입력해주세요.', en: 'Please enter your name.', ja: '機長名を入力してください。' },
  ss_err_pilot_long: {
    ko: '기장 이름은 25자 이내로 입력해주세요.',
    en: 'Your name must be 25 characters or less.',
    ja: '機長名は25文字以内にしてください。',
  },
  ss_err_pilot_duplicate: {
    ko: '이미 사용 중인 기장 이름입니다.',
    en: 'This name is already taken.',
    ja: 'この機長名はすでに使用されています。',
  },
  ss_err_network: {
    ko: '서버와 통신할 수 없습니다. 잠시 후 다시 시도해주세요.',
    en: 'Could not reach the server. Please try again shortly.',
    ja: 'サーバーと通信できません。しばらくしてからもう一度お試しください。',
  },
  ss_confirming: { ko: '확인 중...', en: 'Confirming...', ja: '確認中...' },
} satisfies Texts;
