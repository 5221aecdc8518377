/** What is said when the program can't start. */
import type { Desktop } from '../../desktop/desktop.ts';
import { errorText } from '../errorText.ts';
import { FileUnavailable } from '../fileUnavailable.ts';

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

const fileFailures = {
  ko: (file: string) =>
    `지금은 "${file}" 파일을 읽거나 쓸 수 없어 Wingloom을 종료합니다. 게임 기록은 바뀌지 않았습니다. 디스크에 빈 공간이 있는지, 파일이 잠겨 있지 않은지 확인한 뒤 다시 실행해 주세요.`,
  en: (file: string) =>
    `The file “${file}” can’t be read or written at the moment, so the game will close. Nothing in your career has changed. Please check that the disk has free space and that the file isn’t locked, and start the game again.`,
  ja: (file: string) =>
    `現在「${file}」を読み書きできないため、ゲームを終了します。ゲームの記録は変わっていません。ディスクに空き容量があり、ファイルがロックされていないことを確認してから、もう一度起動してください。`,
} as const;

type Language = keyof typeof saveFailures;

const isTold = (language = ''): language is Language => Object.hasOwn(saveFailures, language);

const describeSaveFailure = (error: unknown, language: Language): string =>
  error instanceof FileUnavailable
    ? `${fileFailures[language](error.file)}\n\n${errorText(error.cause)}`
    : `${saveFailures[language]}\n\n${errorText(error)}`;

/** Waits until the player has read it. */
export const showSaveFailure = async (desktop: Pick<Desktop, 'locale' | 'showMessage'>, error: unknown): Promise<void> => {
  const [language] = desktop.locale.split('-');
  try {
    await desktop.showMessage('Wingloom', describeSaveFailure(error, isTold(language) ? language : 'en'));
  } catch (reason) {
    // The program ends all the same.
    console.error('[app] The player could not be told:', reason);
  }
};
