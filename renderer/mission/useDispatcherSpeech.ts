/** Chooses what the dispatcher says about the company and the weather, or about the offer that the player reads. */
import { useEffect, useEffectEvent, useRef } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { type DialogueContext, findOccasionLines, findOpeningLines, pickRandom } from '../characters/chooseDialogueLine.ts';
import { describeFlightForDialogue } from '../characters/flightForDialogue.ts';
import { DISPATCHER_DIALOGUES, GENERAL_DISPATCHER_DIALOGUES } from '../characters/lines/dispatcher.ts';
import { useFadingSpeech } from '../characters/useFadingSpeech.ts';
import { type BriefingContext, missionBriefingLines } from '../offers/briefing.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getCachedMetar } from '../weather/metarCache.ts';

const describeCompany = async (): Promise<DialogueContext> => {
  const flights = await window.flightLogAPI.getRecentFlights(2);
  const { aircraft, reputation } = usePlayerStore.getState();
  const [newest] = flights;
  return {
    ...(newest && { lastFlight: describeFlightForDialogue(newest, aircraft) }),
    // A check ride earns nothing, which is no loss.
    recentFlights: newest?.is_check_ride ? [] : flights.map(({ net_earned }) => ({ net_earned: net_earned || 0 })),
    reputation,
  };
};

interface Briefing extends BriefingContext {
  readonly offer: MissionOffer;
}

/**
 * Returns what the dispatcher says, and the function to call when the player clicks on the dispatcher. `briefing` describes the
 * offer whose details are open.
 */
export const useDispatcherSpeech = (isOwn: boolean, isListShown: boolean, briefing: Briefing | null) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const { said, say } = useFadingSpeech();
  const lastBriefing = useRef('');
  const openings = useRef(-1);
  const answers = useRef(-1);

  const brief = useEffectEvent(() => {
    if (!briefing) return;
    const lines = missionBriefingLines(briefing.offer, briefing).filter((line) => line !== lastBriefing.current);
    const text = lines[Math.floor(Math.random() * lines.length)];
    if (!text) return;
    lastBriefing.current = text;
    say({ text });
  });

  useEffect(() => {
    if (!isListShown) return;
    let isOver = false;
    const greet = (context: DialogueContext) => {
      if (isOver) return;
      const weather = getCachedMetar(icao)?.flightCat;
      const isNews = findOccasionLines(DISPATCHER_DIALOGUES, context) !== undefined;
      say({ text: pickRandom(findOpeningLines(DISPATCHER_DIALOGUES, context, weather), openings), isNews });
    };
    // If the last flights can't be read, the dispatcher says nothing.
    if (isOwn) describeCompany().then(greet, () => undefined);
    else say({ text: pickRandom(GENERAL_DISPATCHER_DIALOGUES.IDLE, openings) });
    return () => {
      isOver = true;
      say(null);
    };
  }, [isListShown, isOwn, icao, say]);

  const offerId = briefing?.offer.id;
  useEffect(() => {
    if (!offerId) return;
    brief();
    return () => say(null);
  }, [offerId, say]);

  const answerClick = () => {
    if (briefing) brief();
    else say({ text: pickRandom((isOwn ? DISPATCHER_DIALOGUES : GENERAL_DISPATCHER_DIALOGUES).CLICK, answers) });
  };
  return { said, answerClick };
};
