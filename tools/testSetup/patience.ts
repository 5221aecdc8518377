/** Runs with every test file: no wait has a clock of its own. `vi.waitFor` would else give up after a second. */
import { inject, vi } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    /** As long as `expect.poll` waits. */
    readonly patienceMs: number;
  }
}

type WaitFor = typeof vi.waitFor;

// Test files share this object: the one before has put its own there already.
const waitFor: WaitFor = Reflect.get(vi.waitFor, 'impatient') ?? vi.waitFor;
const timeout = inject('patienceMs');
const waitPatiently: WaitFor = (check, options = {}) =>
  waitFor(check, typeof options === 'number' ? options : { timeout, ...options });

vi.waitFor = Object.assign(waitPatiently, { impatient: waitFor });
