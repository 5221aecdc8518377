import { useEffect, useRef, useState } from 'react';
import type { FlightCategory } from '../../rules/records/mission.ts';
import { type DialogueLines, findOpeningLines, pickRandom } from '../characters/dialogue.ts';
import { describeFlight } from '../characters/flightContext.ts';
import { PILOT_DIALOGUES } from '../characters/lines/pilot.ts';
import { usePlayerStore } from '../state/playerStore.ts';

const PAUSE_MS = 800;
const SHOWN_MS = 6000;

/** By the newest flight, else by the weather here. */
const chooseOpeningLines = async (weather: FlightCategory | undefined): Promise<DialogueLines> => {
  const [newest] = (await window.flightLogAPI?.getRecentFlights(1)) ?? [];
  const lastFlight = newest && describeFlight(newest, usePlayerStore.getState().aircraft);
  return findOpeningLines(PILOT_DIALOGUES, { lastFlight }, weather);
};

/** What the captain says just now, and how to have him say something else. */
export const useCaptainSpeech = (weather: FlightCategory | undefined) => {
  const memory = useRef(-1);
  const [said, setSaid] = useState<{ readonly text: string } | null>(null);

  useEffect(() => {
    let isOver = false;
    let pause: ReturnType<typeof setTimeout>;
    const greet = (lines: DialogueLines) => {
      if (isOver) return;
      const text = pickRandom(lines, memory);
      pause = setTimeout(() => setSaid({ text }), PAUSE_MS);
    };
    // Who doesn't know what happened last says nothing.
    chooseOpeningLines(weather).then(greet, () => undefined);
    return () => {
      isOver = true;
      clearTimeout(pause);
    };
  }, [weather]);

  useEffect(() => {
    const end = said && setTimeout(() => setSaid(null), SHOWN_MS);
    return () => clearTimeout(end ?? undefined);
  }, [said]);

  return { line: said?.text ?? null, answerClick: () => setSaid({ text: pickRandom(PILOT_DIALOGUES.CLICK, memory) }) };
};
