import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, expect, test, vi } from 'vitest';
import { EVLOG_HIGHLIGHT_END, EVLOG_HIGHLIGHT_START, MAX_EVENT_LOG_ENTRIES, useEventLogStore } from '../state/eventLogStore.ts';
import { loadEventLogFontScale } from './fontScale.ts';
import { renderMessageParts } from './messageParts.tsx';
import { findNextEntryToAppear, typedEntryIds } from './typingQueue.ts';

afterEach(() => vi.unstubAllGlobals());

/** Renders a message, and marks each style by a letter: N aircraft's name, L label, R registration, C crew member, A amount. */
const draw = (message: string): string =>
  renderToStaticMarkup(renderMessageParts(message))
    .replaceAll('<span class="log-name">', '[N ')
    .replaceAll('<span class="log-aircraft">', '[L ')
    .replaceAll('<b>', '[R ')
    .replaceAll('<i>', '[C ')
    .replaceAll('<strong>', '[A ')
    // The spans around the crew members have no style of their own.
    .replaceAll('<span>', '')
    .replace(/<\/(?:b|i|strong)>/g, ']')
    .replace(/\)(?:<\/span>)+/g, ')]')
    .replace(/<\/span>(?= \[L)/g, ']')
    .replaceAll('</span>', '');

const amount = `${EVLOG_HIGHLIGHT_START}Est. reward $900${EVLOG_HIGHLIGHT_END}`;

test.each([
  ['Kestrel (HL12-34) departed.', '[N Kestrel] [L ([R HL12-34])] departed.'],
  ['Kestrel (HL1 / Capt. Jun Seo, F/O Aria) left.', '[N Kestrel] [L ([R HL1] / Capt. [C Jun Seo], F/O [C Aria])] left.'],
  // This bracket contains no registration, and names the crew's role in Japanese.
  ['Kestrel (機長 Mina)', '[N Kestrel] [L (機長 [C Mina])]'],
  ['Kestrel (HL1 / )', '[N Kestrel] [L ([R HL1])]'],
  // There is no "Capt." or "F/O" before "Aria", so the bracket doesn't count as an aircraft's label, and nothing is coloured.
  ['Kestrel (HL1 / Capt. Jun, Aria)', 'Kestrel (HL1 / Capt. Jun, Aria)'],
  ['Arriving (in 35 min)', 'Arriving (in 35 min)'],
  // Only the aircraft's name before the first label is coloured.
  ['A (HL1) met B (HL2)', '[N A] [L ([R HL1])] met B [L ([R HL2])]'],
  [`${amount} for B (HL2)`, '[A Est. reward $900] for B [L ([R HL2])]'],
  [`Kestrel (HL1) · ${amount}.`, '[N Kestrel] [L ([R HL1])] · [A Est. reward $900].'],
])('amounts, aircraft and their crews are coloured in a log message: %s', (message, drawn) => {
  expect(draw(message)).toBe(drawn);
});

test('if an entry is removed from the log while its text is still appearing, the next entry’s text appears', () => {
  const { addEvent } = useEventLogStore.getState();
  const next = () => findNextEntryToAppear(useEventLogStore.getState().events);
  addEvent('system', 'first');
  addEvent('system', 'second');
  expect(next()?.message).toBe('first');
  for (let count = 1; count < MAX_EVENT_LOG_ENTRIES; count += 1) addEvent('system', 'later');
  expect(next()?.message).toBe('second');
  for (let entry = next(); entry; entry = next()) typedEntryIds.add(entry.id);
  expect(typedEntryIds.size).toBe(MAX_EVENT_LOG_ENTRIES);
});

test.each([
  ['3', 3],
  ['-1', -1],
  ['7', 0],
  ['1.5', 0],
  ['large', 0],
  [null, 0],
])(
  'the event log uses the stored text size, or size 0 if the stored size is invalid (stored: %s, shown: %i)',
  (stored, scale) => {
    vi.stubGlobal('localStorage', { getItem: () => stored });
    expect(loadEventLogFontScale()).toBe(scale);
  },
);
