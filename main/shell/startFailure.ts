/** Tells the player why the program can't start. */
import type { Desktop } from '../../desktop/desktop.ts';
import type { Language } from '../../rules/records/columnTypes.ts';
import { errorText } from '../errorText.ts';
import { FileUnavailableError } from '../fileUnavailableError.ts';

type Sentence = Readonly<Record<Language, string>>;

/** The sentence that the player reads, for each error message. `{path}` stands for the file or program that the error names. */
const reasons: Readonly<Record<string, Sentence>> = {
  BROWSER_MISSING: {
    ko: 'Wingloom 창을 띄울 브라우저가 없습니다. Microsoft Edge, Google Chrome, Chromium 가운데 하나를 설치해 주세요.',
    en: 'Wingloom needs a browser to show its window. Please install Microsoft Edge, Google Chrome or Chromium.',
    ja: 'Wingloomのウィンドウを表示するブラウザーがありません。Microsoft Edge、Google Chrome、Chromiumのいずれかをインストールしてください。',
  },
  BROWSER_SILENT: {
    ko: '이 컴퓨터의 관리 정책이나 보안 프로그램이 브라우저로 Wingloom을 표시하는 것을 막고 있습니다.',
    en: 'The policies or the security software of this computer do not allow its browser to show Wingloom.',
    ja: 'このコンピューターの管理ポリシーまたはセキュリティソフトにより、ブラウザーでWingloomを表示できません。',
  },
  BROWSER_ENDED: {
    ko: 'Wingloom을 표시할 브라우저가 시작되자마자 종료되었습니다: {path}',
    en: 'The browser that Wingloom uses closed as soon as it started: {path}',
    ja: 'Wingloomを表示するブラウザーが起動直後に終了しました: {path}',
  },
  CHROME_PATH_WRONG: {
    ko: '환경 변수 CHROME_PATH가 가리키는 브라우저를 시작할 수 없습니다: {path}',
    en: 'The environment variable CHROME_PATH points to a browser that can’t be started: {path}',
    ja: '環境変数CHROME_PATHが示すブラウザーを起動できません: {path}',
  },
  PORT_REFUSED: {
    ko: 'Wingloom이 이 컴퓨터 안에서 통신할 포트를 열 수 없습니다. 보안 프로그램이 막고 있는지 확인해 주세요.',
    en: 'Wingloom can’t open a port to talk to its window. Please check whether security software is blocking it.',
    ja: 'Wingloomがこのコンピューター内で通信するためのポートを開けません。セキュリティソフトが妨げていないか確認してください。',
  },
};

const diskFull: Sentence = {
  ko: '디스크에 빈 공간이 없어 Wingloom을 시작할 수 없습니다. 게임 기록은 바뀌지 않았습니다. 공간을 비우고 이 메시지를 닫은 뒤 다시 실행해 주세요.\n{path}',
  en: 'The disk is full, so Wingloom can’t start. Nothing in your career has changed. Please free up some space, close this message and start the game again.\n{path}',
  ja: 'ディスクに空き容量がないため、Wingloomを起動できません。ゲームの記録は変わっていません。空き容量を増やし、このメッセージを閉じてから、もう一度起動してください。\n{path}',
};
const fileHeld: Sentence = {
  ko: '바이러스 백신 같은 다른 프로그램이 잡고 있거나 권한이 없어, Wingloom이 필요한 파일을 쓸 수 없습니다. 게임 기록은 바뀌지 않았습니다. 이 메시지를 닫고 잠시 후 다시 실행해 주세요.\n{path}',
  en: 'Another program, such as a virus scanner, is using a file that Wingloom needs, or you don’t have permission to use it. Nothing in your career has changed. Please close this message, wait a moment and start the game again.\n{path}',
  ja: 'ウイルス対策ソフトなどの別のプログラムが使用中か、権限がないため、Wingloomに必要なファイルを使えません。ゲームの記録は変わっていません。このメッセージを閉じ、しばらくしてから、もう一度起動してください。\n{path}',
};
const filesMissing: Sentence = {
  ko: '게임 파일이 없거나 차단되어 Wingloom을 시작할 수 없습니다. 바이러스 백신이 지웠을 수 있습니다. 게임의 압축을 다시 풀어 주세요. 저장된 게임은 그대로 남아 있습니다.',
  en: 'Some game files are missing or blocked, perhaps by a virus scanner. Please unpack the game again. Your saved game is not affected.',
  ja: 'ゲームのファイルが見つからないか、ブロックされています。ウイルス対策ソフトが削除した可能性があります。ゲームをもう一度展開してください。セーブデータはそのまま残っています。',
};

/** The sentence that the player reads, for each error code from the system or the database. */
const systemReasons: Readonly<Record<string, Sentence>> = {
  ENOSPC: diskFull,
  EDQUOT: diskFull,
  SQLITE_FULL: diskFull,
  EACCES: fileHeld,
  EBUSY: fileHeld,
  EPERM: fileHeld,
  MODULE_NOT_FOUND: filesMissing,
  ERR_MODULE_NOT_FOUND: filesMissing,
  ERR_DLOPEN_FAILED: filesMissing,
};

/** Like `reasons`, but used only if no error code of the system tells the cause more precisely. */
const generalReasons: Readonly<Record<string, Sentence>> = {
  USER_DATA_NOT_WRITABLE: {
    ko: 'Wingloom이 저장과 설정에 필요한 곳에 쓸 수 없습니다. 디스크에 빈 공간이 있는지, 잠겨 있지 않은지 확인해 주세요: {path}',
    en: 'Wingloom can’t write to a location it needs for saves and settings. Please check that the disk has free space and that this location isn’t locked: {path}',
    ja: 'Wingloomがセーブと設定に必要な場所に書き込めません。ディスクに空き容量があり、ロックされていないことを確認してください: {path}',
  },
  SAVE_NOT_OPENED: {
    ko: '저장된 게임을 열 수 없어 Wingloom을 종료합니다. 저장 파일은 그대로 남아 있습니다. 더 최신 버전으로 플레이한 적이 있다면 Wingloom을 업데이트한 뒤 다시 실행해 주세요.',
    en: 'Your save can’t be opened, so the game will close. Your save files stay where they are. If you last played with a newer version of Wingloom, please update the game and start it again.',
    ja: 'セーブデータを開けないため、ゲームを終了します。セーブファイルはそのまま残っています。より新しいバージョンのWingloomでプレイした場合は、ゲームを更新してからもう一度起動してください。',
  },
};

const fileUnavailable: Sentence = {
  ko: '지금은 "{path}" 파일을 읽거나 쓸 수 없어 Wingloom을 종료합니다. 게임 기록은 바뀌지 않았습니다. 디스크에 빈 공간이 있는지, 파일이 잠겨 있지 않은지 확인하고 이 메시지를 닫은 뒤 다시 실행해 주세요.',
  en: 'The file “{path}” can’t be read or written at the moment, so the game will close. Nothing in your career has changed. Please check that the disk has free space and that the file isn’t locked, close this message and start the game again.',
  ja: '現在「{path}」を読み書きできないため、ゲームを終了します。ゲームの記録は変わっていません。ディスクに空き容量があり、ファイルがロックされていないことを確認し、このメッセージを閉じてから、もう一度起動してください。',
};

const unknownReason: Sentence = {
  ko: '예상하지 못한 오류로 Wingloom을 시작할 수 없습니다.',
  en: 'Wingloom can’t start because of an unexpected error.',
  ja: '予期しないエラーのため、Wingloomを起動できません。',
};

/** Errors that aren't shown, because the player has closed the window or ended the program while it was starting. */
const wishes = ['BROWSER_GONE', 'WINDOW_NOT_WANTED'];

/** Returns the error, its cause, the cause of that, and so on. */
const listCauses = (error: unknown): readonly unknown[] =>
  error instanceof Error && error.cause !== undefined ? [error, ...listCauses(error.cause)] : [error];

/** Returns the path of the file or program that the error names. */
const findPath = (error: unknown): string | undefined => {
  if (error instanceof FileUnavailableError) return error.file;
  return error instanceof Error && 'path' in error ? String(error.path) : undefined;
};

const findCode = (cause: unknown): string => String(Object(cause).code);

const findSentence = (causes: readonly unknown[]): Sentence => {
  const look = (known: Readonly<Record<string, Sentence>>, name: (cause: unknown) => string): Sentence | undefined =>
    causes.map((cause) => known[name(cause)]).find((sentence) => sentence !== undefined);
  return (
    look(reasons, errorText) ??
    look(systemReasons, findCode) ??
    (causes.some((cause) => cause instanceof FileUnavailableError) ? fileUnavailable : undefined) ??
    look(generalReasons, errorText) ??
    // If a file is missing, it must be one of the game's own files, because the game also starts without any file of the player.
    look({ ENOENT: filesMissing }, findCode) ??
    unknownReason
  );
};

const describe = (error: unknown, language: keyof Sentence): string => {
  const causes = listCauses(error);
  const path = causes.map(findPath).find((found) => found !== undefined) ?? '';
  return findSentence(causes)
    [language].replace('{path}', () => path)
    .trimEnd();
};

/** Returns the sentence for the command line, with the error codes that help a developer. */
export const describeStartFailure = (error: unknown): string =>
  `${describe(error, 'en')} (${listCauses(error).map(errorText).join(': ')})`;

const isSpoken = (language = ''): language is keyof Sentence => Object.hasOwn(unknownReason, language);

/** Shows the player why the program can't start, and waits until they have read it. */
export const showStartFailure = async (desktop: Pick<Desktop, 'locale' | 'showMessage'>, error: unknown): Promise<void> => {
  if (wishes.includes(errorText(error))) return;
  console.error(`[app] ${describeStartFailure(error)}`);
  const [language] = desktop.locale.split('-');
  try {
    await desktop.showMessage('Wingloom', describe(error, isSpoken(language) ? language : 'en'), describe(error, 'en'));
  } catch (reason) {
    // If the message can't be shown, the program ends without it.
    console.error('[app] The player could not be told:', reason);
  }
};
