import { useEffect, useRef, useState } from 'react';
import type { FlightCategory } from '../../rules/records/mission.ts';
import { type DialogueLines, findOpeningLines, pickRandom } from '../characters/chooseDialogueLine.ts';
import { describeFlightForDialogue } from '../characters/flightForDialogue.ts';
import { PILOT_DIALOGUES } from '../characters/lines/pilot.ts';
import { usePlayerStore } from '../state/playerStore.ts';

const PAUSE_MS = 800;
const SHOWN_MS = 6000;

/** Chooses what the captain can say about the newest flight, or else about the weather at the player's airport. */
const chooseOpeningLines = async (weather: FlightCategory | undefined): Promise<DialogueLines> => {
  const [newest] = (await window.flightLogAPI?.getRecentFlights(1)) ?? [];
  const lastFlight = newest && describeFlightForDialogue(newest, usePlayerStore.getState().aircraft);
  return findOpeningLines(PILOT_DIALOGUES, { lastFlight }, weather);
};

/** Returns what the captain says at the moment, and what to call when the captain is clicked. */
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
    // If the flight log can't be read, the captain says nothing.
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
