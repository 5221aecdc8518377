/** Runs with every test file: lets `vi.waitFor` and `vi.waitUntil` wait as long as `expect.poll`, and not just for a second. */
import { inject, vi } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    /** How long `expect.poll` waits. */
    readonly patienceMs: number;
  }
}

type WaitFor = typeof vi.waitFor;
type WaitUntil = typeof vi.waitUntil;

// Test files share `vi`, so an earlier file might already have replaced its functions.
const waitFor: WaitFor = Reflect.get(vi.waitFor, 'impatient') ?? vi.waitFor;
const waitUntil: WaitUntil = Reflect.get(vi.waitUntil, 'impatient') ?? vi.waitUntil;
const timeout = inject('patienceMs');
const addPatience = (options: Parameters<WaitFor>[1] = {}) => (typeof options === 'number' ? options : { timeout, ...options });
const waitForPatiently: WaitFor = (check, options) => waitFor(check, addPatience(options));
const waitUntilPatiently: WaitUntil = (check, options) => waitUntil(check, addPatience(options));

vi.waitFor = Object.assign(waitForPatiently, { impatient: waitFor });
vi.waitUntil = Object.assign(waitUntilPatiently, { impatient: waitUntil });
