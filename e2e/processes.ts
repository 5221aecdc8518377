import { execFileSync } from 'node:child_process';

export interface Process {
  readonly pid: number;
  readonly parent: number;
  /** The program and its arguments. */
  readonly command: string;
}

const [program = '', ...args] =
  process.platform === 'win32'
    ? [
        'powershell.exe',
        '-NoProfile',
        '-Command',
        "Get-CimInstance Win32_Process | ForEach-Object { $_.ProcessId, $_.ParentProcessId, $_.CommandLine -join ' ' }",
      ]
    : ['ps', '-eo', 'pid=,ppid=,args='];

/** Returns the processes on this computer whose command contains this word, such as the name of a folder. */
export const findProcesses = (word: string): Process[] =>
  execFileSync(program, args, { encoding: 'utf8', maxBuffer: Number.POSITIVE_INFINITY })
    .split('\n')
    .flatMap((line) => {
      const [, pid, parent, command = ''] = /^ *(\d+) +(\d+) (.*)/.exec(line) ?? [];
      return command.includes(word) ? [{ pid: Number(pid), parent: Number(parent), command }] : [];
    });
