/** What the dispatcher says: of the company and the weather over the list, of the offer over its details. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getCachedMetar } from '../hub/weather/metarCache.ts';
import { type BriefingContext, missionBriefingLines } from '../offers/briefing.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { type DialogueContext, findOccasion, findOpeningLines, pickRandom } from '../texts/characters/dialogue.ts';
import { describeFlight } from '../texts/characters/flightContext.ts';
import { DISPATCHER_DIALOGUES, GENERAL_DISPATCHER_DIALOGUES } from '../texts/characters/lines/dispatcher.ts';
import { useMissionTab } from './missionTab.ts';

const SHOWN_MS = 4000;

interface Speech {
  readonly text: string;
  /** News stay until there is something else to say. */
  readonly isNews?: boolean;
}

const describeCompany = async (): Promise<DialogueContext> => {
  const flights = await window.flightLogAPI.getRecentFlights(2);
  const { aircraft, reputation } = usePlayerStore.getState();
  const [newest] = flights;
  return {
    ...(newest && { lastFlight: describeFlight(newest, aircraft) }),
    recentFlights: flights.map(({ net_earned }) => ({ net_earned: net_earned || 0 })),
    reputation,
  };
};

/** `briefing` is that of the offer whose details show. */
export const useDispatcherSpeech = (isOwn: boolean, isListShown: boolean, briefing: BriefingContext | null) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const offer = useMissionTab((tab) => tab.offer);
  const [said, setSaid] = useState<Speech | null>(null);
  const openings = useRef(-1);
  const answers = useRef(-1);

  useEffect(() => {
    const end = said && !said.isNews && setTimeout(() => setSaid(null), SHOWN_MS);
    return () => clearTimeout(end || undefined);
  }, [said]);

  const brief = useEffectEvent(() => {
    if (!offer || !briefing) return;
    const lines = missionBriefingLines(offer, briefing).filter((line) => line !== said?.text);
    const text = lines[Math.floor(Math.random() * lines.length)];
    if (text) setSaid({ text });
  });

  useEffect(() => {
    if (!isListShown) return;
    let isOver = false;
    const greet = (context: DialogueContext) => {
      if (isOver) return;
      const weather = getCachedMetar(icao)?.flightCat;
      const isNews = findOccasion(DISPATCHER_DIALOGUES, context) !== undefined;
      setSaid({ text: pickRandom(findOpeningLines(DISPATCHER_DIALOGUES, context, weather), openings), isNews });
    };
    // Who doesn't know what happened last says nothing.
    if (isOwn) describeCompany().then(greet, () => undefined);
    else setSaid({ text: pickRandom(GENERAL_DISPATCHER_DIALOGUES.IDLE, openings) });
    return () => {
      isOver = true;
      setSaid(null);
    };
  }, [isListShown, isOwn, icao]);

  const offerId = briefing && offer?.id;
  useEffect(() => {
    if (!offerId) return;
    brief();
    return () => setSaid(null);
  }, [offerId]);

  const answerClick = () => {
    if (briefing) brief();
    else setSaid({ text: pickRandom((isOwn ? DISPATCHER_DIALOGUES : GENERAL_DISPATCHER_DIALOGUES).CLICK, answers) });
  };
  return { line: said?.text ?? null, answerClick };
};
