import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AppTab, changeTab, goBack, leaveSubScreenOrTab, registerSubBackHandler, useTabs } from './tabsAndSubScreens.ts';

const initial = useTabs.getInitialState();

beforeEach(() => {
  vi.useFakeTimers();
  useTabs.setState(initial, true);
});
afterEach(() => {
  registerSubBackHandler(null);
  vi.useRealTimers();
});

const shown = () => useTabs.getState().shown;
const visit = (...tabs: AppTab[]) => {
  for (const tab of tabs) {
    changeTab(tab);
    vi.advanceTimersByTime(80);
  }
};

test("while the earlier screen is still closing, the player can't choose another screen", () => {
  changeTab('company');
  vi.advanceTimersByTime(79);
  changeTab('map');
  goBack();
  expect(shown()).toBe('main');
  vi.advanceTimersByTime(1);
  expect(useTabs.getState()).toMatchObject({ shown: 'company', isLeaving: false, changes: 1, history: ['main'] });
});

test('going back leads through all earlier screens, including the home screen', () => {
  visit('company', 'company', 'main');
  const seen = [1, 2, 3].map(() => {
    goBack();
    vi.advanceTimersByTime(80);
    return shown();
  });
  expect(seen).toEqual(['company', 'main', 'main']);
});

test.each([
  ['a dialog is open', true, 'company'],
  ['no dialog is open', false, 'main'],
])('going back closes an open dialog, and leaves the screen only if no dialog is open (%s)', (_rule, handles, expected) => {
  visit('company');
  registerSubBackHandler(() => handles);
  leaveSubScreenOrTab();
  vi.advanceTimersByTime(80);
  expect(shown()).toBe(expected);
});
