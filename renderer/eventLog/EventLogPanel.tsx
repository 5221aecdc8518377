import { useCallback, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { useEventLogStore } from '../state/eventLogStore.ts';
import { t } from '../texts/texts.ts';
import { EventLogLine } from './EventLogLine.tsx';
import './eventLog.css';
import {
  EVENT_LOG_FONT_SCALE_CLASS,
  type EventLogFontScale,
  fontScales,
  loadEventLogFontScale,
  saveEventLogFontScale,
} from './fontScale.ts';
import { findNextEntryToAppear, typedEntryIds } from './typingQueue.ts';

const STICK_TO_BOTTOM_THRESHOLD_PX = 24;

/** Shows what happens in the company. New lines appear word by word. */
export const EventLogPanel = () => {
  const events = useEventLogStore((store) => store.events);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const [scale, setScale] = useState(loadEventLogFontScale);
  const list = useRef<HTMLOListElement>(null);
  const follows = useRef(true);

  const typing = findNextEntryToAppear(events);
  const visible = events.filter((entry) => entry === typing || typedEntryIds.has(entry.id));

  const keepToBottom = useCallback(() => {
    if (follows.current) list.current?.scrollTo({ top: list.current.scrollHeight });
  }, []);
  const finish = useCallback((id: number) => {
    typedEntryIds.add(id);
    drawAgain();
  }, []);
  // Scrolls to the end of the list in the next frame. Scrolling at once would slow down the building of the whole screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new line or another text size moves the end of the list
  useLayoutEffect(() => {
    const frame = requestAnimationFrame(keepToBottom);
    return () => cancelAnimationFrame(frame);
  }, [visible.length, scale]);
  // In a larger window, the letters grow, which moves the end of the list. So the list scrolls to its end again.
  useEffect(() => {
    window.addEventListener('resize', keepToBottom);
    return () => window.removeEventListener('resize', keepToBottom);
  }, [keepToBottom]);

  const noteScroll = ({ currentTarget: { scrollHeight, scrollTop, clientHeight } }: React.UIEvent) => {
    follows.current = scrollHeight - scrollTop - clientHeight <= STICK_TO_BOTTOM_THRESHOLD_PX;
  };
  const step = (by: 1 | -1) => fontScales.find((other) => other === scale + by);
  const choose = (next: EventLogFontScale | undefined) => {
    if (next === undefined) return;
    setScale(next);
    saveEventLogFontScale(next);
  };

  return (
    <section className="event-log" data-panel="log">
      <ol ref={list} role="log" aria-live="off" className={EVENT_LOG_FONT_SCALE_CLASS[scale]} onScroll={noteScroll}>
        {visible.map((entry) => (
          <EventLogLine key={entry.id} entry={entry} typing={entry === typing} onReveal={keepToBottom} onDone={finish} />
        ))}
      </ol>
      <div className="log-sizes">
        {(
          [
            ['+', 1, 'evlog_font_increase'],
            ['−', -1, 'evlog_font_decrease'],
          ] as const
        ).map(([sign, by, label]) => (
          <button
            key={sign}
            type="button"
            title={t(label)}
            aria-label={t(label)}
            disabled={step(by) === undefined}
            onClick={() => choose(step(by))}
          >
            {sign}
          </button>
        ))}
      </div>
    </section>
  );
};
