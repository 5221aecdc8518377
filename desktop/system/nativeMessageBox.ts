/** Shows a message in a plain box of the system, for when no browser can show it. */
import { spawn } from 'node:child_process';
import { getSystem32ProgramPath } from './getSystem32ProgramPath.ts';

type Command = readonly [program: string, ...args: string[]];

// The texts are passed as environment variables, so that no part of them can run as a script. `DefaultDesktopOnly` shows the box
// although PowerShell itself is hidden.
const windowsScript = `Add-Type -AssemblyName PresentationFramework;
[Windows.MessageBox]::Show($env:MESSAGE_TEXT, $env:MESSAGE_TITLE, 'OK', 'None', 'OK', 'DefaultDesktopOnly')`;

const macScript = ['on run {title, message}', 'display dialog message with title title buttons {"OK"}', 'end run'];

/** Prepares a text for `xmessage`, which can't show curly quotation marks and doesn't break long lines. */
export const formatForXmessage = (text: string): string =>
  text
    .replace(/[‘’]/g, "'")
    .replace(/[“”]/g, '"')
    .replace(/(.{1,80})(?: +|\n|$)|(.{80})/g, '$1$2\n')
    .trimEnd();

const messageCommands = (platform: NodeJS.Platform, title: string, text: string, english: string): readonly Command[] => {
  if (platform === 'win32') {
    return [[getSystem32ProgramPath('WindowsPowerShell\\v1.0\\powershell.exe'), '-NoProfile', '-Command', windowsScript]];
  }
  if (platform === 'darwin') return [['/usr/bin/osascript', ...macScript.flatMap((line) => ['-e', line]), title, text]];
  return [
    ['zenity', '--info', '--no-markup', `--title=${title}`, `--text=${text}`],
    ['kdialog', '--title', title, '--msgbox', text],
    ['xmessage', '-center', `${title}\n\n${formatForXmessage(english)}`],
  ];
};

/**
 * Shows the message in a plain box, and waits until the player has answered. Returns false when the system has no program for
 * that.
 */
export const showNativeMessageBox = async (title: string, text: string, english: string): Promise<boolean> => {
  for (const command of messageCommands(process.platform, title, text, english)) {
    if (await runs(command, { MESSAGE_TITLE: title, MESSAGE_TEXT: text })) return true;
  }
  return false;
};

const runs = ([program, ...args]: Command, texts: Readonly<Record<string, string>>): Promise<boolean> =>
  new Promise((resolve) => {
    const box = spawn(program, args, { env: { ...process.env, ...texts }, stdio: 'ignore', windowsHide: true });
    box.once('error', () => resolve(false));
    // On Linux, the exit code doesn't matter: it isn't 0 if the player closes the box without pressing its button.
    box.once('exit', (code) => resolve(code === 0 || process.platform === 'linux'));
  });
