/** Runs before each test file that opens a browser. No test's time has begun yet. */
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, inject } from 'vitest';

const turn = connect(inject('browserTurns'), '127.0.0.1');
await once(turn, 'data');
afterAll(() => void turn.destroy());
