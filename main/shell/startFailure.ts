/** What is said when the program can't start. */
import type { Desktop } from '../../desktop/desktop.ts';
import { errorText } from '../errorText.ts';

/** One sentence for whoever started the program from a command line. */
export const describeStartFailure = (error: unknown): string => {
  const text = errorText(error);
  if (text !== 'USER_DATA_NOT_WRITABLE') return text;
  const reason = error instanceof Error && error.cause ? ` (${errorText(error.cause)})` : '';
  return `The folder for saves and settings can't be written${reason}.`;
};

const saveFailures = {
  ko: '저장된 게임을 열 수 없어 Wingloom을 종료합니다. 저장 파일은 그대로 남아 있습니다. 더 최신 버전으로 플레이한 적이 있다면 Wingloom을 업데이트한 뒤 다시 실행해 주세요.',
  en: 'Your save can’t be opened, so the game will close. Your save files stay where they are. If you last played with a newer version of Wingloom, please update the game and start it again.',
  ja: 'セーブデータを開けないため、ゲームを終了します。セーブファイルはそのまま残っています。より新しいバージョンのWingloomでプレイした場合は、ゲームを更新してからもう一度起動してください。',
} as const;

const isTold = (language = ''): language is keyof typeof saveFailures => Object.hasOwn(saveFailures, language);

/** Waits until the player has read it. */
export const showSaveFailure = async (desktop: Pick<Desktop, 'locale' | 'showMessage'>, error: unknown): Promise<void> => {
  const [language] = desktop.locale.split('-');
  try {
    await desktop.showMessage('Wingloom', `${saveFailures[isTold(language) ? language : 'en']}\n\n${errorText(error)}`);
  } catch (reason) {
    // The program ends all the same.
    console.error('[app] The player could not be told:', reason);
  }
};
