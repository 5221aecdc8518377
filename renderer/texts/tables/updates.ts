/** The texts about updates of the game. */
import type { TextTable } from '../findText.ts';

export const updates = {
  upd_title: { ko: '게임 업데이트', en: 'Game Update', ja: 'ゲームアップデート' },
  upd_checking: { ko: '업데이트 확인 중...', en: 'Checking for updates...', ja: 'アップデートを確認中...' },
  // This text has no full stop, because the settings write the version after it.
  upd_available: { ko: '새 버전이 나왔습니다', en: 'A new version is available', ja: '新しいバージョンがあります' },
  upd_not_available: { ko: '최신 버전을 사용 중입니다.', en: 'You have the latest version.', ja: '最新バージョンです。' },
  upd_downloading: { ko: '업데이트 다운로드 중...', en: 'Downloading the update...', ja: 'アップデートをダウンロード中...' },
  upd_downloaded: {
    ko: '다운로드를 마쳤습니다. 곧 설치합니다.',
    en: 'Download complete. Installing shortly.',
    ja: 'ダウンロード完了。まもなくインストールします。',
  },
  upd_installing: {
    ko: '업데이트 설치 중... 게임이 자동으로 다시 시작됩니다.',
    en: 'Installing the update... The game will restart automatically.',
    ja: 'アップデートをインストール中... ゲームは自動で再起動します。',
  },
  upd_release_notes: { ko: '업데이트 내용', en: "What's New", ja: 'アップデート内容' },
  upd_btn_update: { ko: '업데이트', en: 'Update', ja: 'アップデート' },
  upd_btn_retry: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  upd_btn_check: { ko: '업데이트 확인', en: 'Check for Updates', ja: 'アップデートを確認' },
  upd_btn_later: { ko: '나중에', en: 'Later', ja: 'あとで' },
  upd_force_message: {
    ko: '계속 플레이하려면 최신 버전으로 업데이트해야 합니다.',
    en: 'Please update to the latest version to keep playing.',
    ja: 'プレイを続けるには、最新バージョンへのアップデートが必要です。',
  },
  upd_settings_label: { ko: '업데이트', en: 'Updates', ja: 'アップデート' },
  upd_unavailable: {
    ko: '지금은 업데이트를 확인할 수 없습니다.',
    en: 'Updates are unavailable right now.',
    ja: '現在アップデートを確認できません。',
  },
  upd_error_check: {
    ko: '업데이트 확인에 실패했습니다.',
    en: 'Failed to check for updates.',
    ja: 'アップデートの確認に失敗しました。',
  },
  upd_error_download: {
    ko: '업데이트 다운로드에 실패했습니다.',
    en: 'Failed to download the update.',
    ja: 'アップデートのダウンロードに失敗しました。',
  },
  upd_error_install: {
    ko: '업데이트 적용에 실패했습니다.',
    en: 'Failed to apply the update.',
    ja: 'アップデートの適用に失敗しました。',
  },
  upd_refused_full: {
    ko: '디스크에 빈 공간이 없습니다. 공간을 비운 뒤 다시 업데이트해 주세요.',
    en: 'The disk is full. Please free up some space, then update again.',
    ja: 'ディスクに空き容量がありません。空き容量を増やしてから、もう一度アップデートしてください。',
  },
  upd_refused_folder: {
    ko: '게임 폴더에 쓸 수 없습니다. 새 버전을 직접 설치해 주세요.',
    en: "The game's folder can't be written to. Please install the new version manually.",
    ja: 'ゲームのフォルダーに書き込めません。新しいバージョンを手動でインストールしてください。',
  },
  upd_refused_held: {
    ko: '다른 프로그램이 게임 폴더를 사용하고 있습니다. 그 폴더를 연 프로그램을 닫은 뒤 다시 업데이트해 주세요.',
    en: "Another program is using the game's folder. Please close it, then update again.",
    ja: '別のプログラムがゲームのフォルダーを使用しています。そのプログラムを閉じてから、もう一度アップデートしてください。',
  },
  upd_refused_save: {
    ko: '저장된 게임이 게임 폴더 안에 있습니다. 새 버전을 직접 설치해 주세요.',
    en: "Your saved game is inside the game's folder. Please install the new version manually.",
    ja: 'セーブデータがゲームのフォルダー内にあります。新しいバージョンを手動でインストールしてください。',
  },
  upd_refused_unverified: {
    ko: '업데이트가 진짜인지 확인할 수 없어 설치하지 않았습니다.',
    en: 'The update could not be verified, so it was not installed.',
    ja: 'アップデートが正規のものか確認できないため、インストールしませんでした。',
  },
  upd_refused_damaged: {
    ko: '다운로드한 파일이 손상되었습니다. 다시 시도해 주세요.',
    en: 'The download was damaged. Please try again.',
    ja: 'ダウンロードしたファイルが破損しています。もう一度お試しください。',
  },
} satisfies TextTable;
