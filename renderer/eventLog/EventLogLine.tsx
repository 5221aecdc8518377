import { useEffect, useLayoutEffect, useState } from 'react';
import { twoDigits } from '../../rules/times.ts';
import { isWindowVisible } from '../attention.ts';
import { EVENT_LOG_CATEGORY_COLOR, type EventLogEntry } from '../state/eventLogStore.ts';
import { renderMessageParts } from './messageParts.tsx';

const TYPE_INTERVAL_MS = 45;
/** The pause between the last word of a message and the next message. */
const LINE_GAP_MS = 120;

/** Returns the time in this computer's time zone, such as "09:05". */
const formatHHMM = (timestamp: number): string => {
  const time = new Date(timestamp);
  return [time.getHours(), time.getMinutes()].map(twoDigits).join(':');
};

interface Props {
  readonly entry: EventLogEntry;
  /** Whether the message appears word by word. */
  readonly typing: boolean;
  /** Called when another word has appeared. */
  readonly onReveal: () => void;
  readonly onDone: (id: number) => void;
}

export const EventLogLine = ({ entry, typing, onReveal, onDone }: Props) => {
  const { id, timestamp, category, message } = entry;
  const words = message.split(' ');
  const [shown, setShown] = useState(0);

  useEffect(() => {
    if (!typing) return;
    const total = message.split(' ').length;
    let typed = 0;
    let gap = 0;
    const timer = window.setInterval(() => {
      typed = isWindowVisible() ? typed + 1 : total;
      setShown(typed);
      if (typed < total) return;
      clearInterval(timer);
      gap = window.setTimeout(() => onDone(id), LINE_GAP_MS);
    }, TYPE_INTERVAL_MS);
    return () => {
      clearInterval(timer);
      clearTimeout(gap);
    };
  }, [typing, id, message, onDone]);

  useLayoutEffect(() => {
    if (shown > 0) onReveal();
  }, [shown, onReveal]);

  return (
    <li>
      <time>{formatHHMM(timestamp)}</time>
      <span style={{ color: EVENT_LOG_CATEGORY_COLOR[category] }}>
        {renderMessageParts(typing ? words.slice(0, shown).join(' ') : message)}
      </span>
    </li>
  );
};
