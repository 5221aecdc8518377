/** Runs with every test file: no wait has a clock of its own. `vi.waitFor` and `vi.waitUntil` would else give up after a second. */
import { inject, vi } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    /** As long as `expect.poll` waits. */
    readonly patienceMs: number;
  }
}

type WaitFor = typeof vi.waitFor;
type WaitUntil = typeof vi.waitUntil;

// Test files share this object: the one before has put its own there already.
const waitFor: WaitFor = Reflect.get(vi.waitFor, 'impatient') ?? vi.waitFor;
const waitUntil: WaitUntil = Reflect.get(vi.waitUntil, 'impatient') ?? vi.waitUntil;
const timeout = inject('patienceMs');
const addPatience = (options: Parameters<WaitFor>[1] = {}) => (typeof options === 'number' ? options : { timeout, ...options });
const waitForPatiently: WaitFor = (check, options) => waitFor(check, addPatience(options));
const waitUntilPatiently: WaitUntil = (check, options) => waitUntil(check, addPatience(options));

vi.waitFor = Object.assign(waitForPatiently, { impatient: waitFor });
vi.waitUntil = Object.assign(waitUntilPatiently, { impatient: waitUntil });
