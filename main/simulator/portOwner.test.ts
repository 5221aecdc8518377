import { expect, test } from 'vitest';
import { findPortOwnersOnLinux, findPortOwnersOnWindows } from './portOwner.ts';

test("the user or process that listens at a port is found, whatever the system's language", () => {
  const linux = `  sl  local_address rem_address   st tx_queue rx_queue tr tm->when retrnsmt   uid  timeout inode
   0: 0100007F:2256 00000000:0000 0A 00000000:00000000 00:00000000 00000000  1000        0 26538 1 0000000000000000 100 0 0
   1: 0100007F:2257 00000000:0000 0A 00000000:00000000 00:00000000 00000000  1001        0 26539 1 0000000000000000 100 0 0
   2: 0100007F:2256 0100007F:D431 01 00000000:00000000 00:00000000 00000000  1002        0 26540 1 0000000000000000 100 0 0`;
  expect(findPortOwnersOnLinux(linux, 8790)).toEqual([1000]);

  const windows = `\r
  Proto  Lokale Adresse         Remoteadresse          Status           PID\r
  TCP    127.0.0.1:8790         0.0.0.0:0              ABHÖREN         4321\r
  TCP    127.0.0.1:18790        0.0.0.0:0              ABHÖREN         4322\r
  TCP    127.0.0.1:8790         127.0.0.1:50123        HERGESTELLT     4323\r
  TCP    [::]:8790              [::]:0                 ABHÖREN         4324\r
  UDP    0.0.0.0:8790           *:*                                    4325\r
`;
  expect(findPortOwnersOnWindows(windows, 8790)).toEqual([4321, 4324]);
});
