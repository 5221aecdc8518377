/** Runs before each test file that opens a browser, and waits for its turn. This wait doesn't count as a test's time. */
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, inject } from 'vitest';

const turn = connect(inject('browserTurns'), '127.0.0.1');
await once(turn, 'data');
afterAll(() => void turn.destroy());
