/** Chooses what the mechanic says: about the last landing, about aircraft that need maintenance, or something general. */
import { useEffect, useRef } from 'react';
import { calcMaintenanceRemaining, getMaintenanceIntervalHours } from '../../rules/fleet/maintenanceInterval.ts';
import { type DialogueContext, findOccasionLines, pickRandom, resolveDialogue } from '../characters/chooseDialogueLine.ts';
import { describeFlightForDialogue } from '../characters/flightForDialogue.ts';
import { GENERAL_MECHANIC_DIALOGUES, MECHANIC_DIALOGUES } from '../characters/lines/mechanic.ts';
import { useFadingSpeech } from '../characters/useFadingSpeech.ts';
import { usePlayerStore } from '../state/playerStore.ts';

/** Describes the aircraft at the hub that needs maintenance soonest. */
const describeWork = (): DialogueContext['maintenance'] => {
  const { aircraft, hubIcaos } = usePlayerStore.getState();
  const [urgent] = aircraft
    .filter(({ parked_icao }) => parked_icao === hubIcaos[0])
    .map((each) => ({
      each,
      left: calcMaintenanceRemaining(each.hobbs_hours, each.category, each.last_maintenance_at).remainingH,
    }))
    .sort((a, b) => a.left - b.left);
  if (!urgent) return undefined;
  const { hobbs_hours, last_maintenance_at, category } = urgent.each;
  return {
    hobbsHours: hobbs_hours,
    lastMaintenanceAt: Number.parseFloat(last_maintenance_at ?? '') || 0,
    maintenanceIntervalHours: getMaintenanceIntervalHours(category),
  };
};

const describeCompany = async (): Promise<DialogueContext> => {
  // Without the flight log, the mechanic can still speak of the maintenance.
  const [newest] = await window.flightLogAPI.getRecentFlights(1).catch(() => []);
  const maintenance = describeWork();
  return {
    ...(newest && { lastFlight: describeFlightForDialogue(newest, usePlayerStore.getState().aircraft) }),
    ...(maintenance && { maintenance }),
  };
};

/** `isOwn` means that the mechanic works for the company, and speaks of its aircraft. */
export const useMechanicSpeech = (isOwn: boolean) => {
  const { said, say, dismiss } = useFadingSpeech();
  const openings = useRef(-1);
  const answers = useRef(-1);

  useEffect(() => {
    let isOver = false;
    const greet = (context: DialogueContext) => {
      if (isOver) return;
      const isNews = findOccasionLines(MECHANIC_DIALOGUES, context) !== undefined;
      say({ text: resolveDialogue(MECHANIC_DIALOGUES, context, openings), isNews });
    };
    if (isOwn) void describeCompany().then(greet);
    else say({ text: pickRandom(GENERAL_MECHANIC_DIALOGUES.IDLE, openings) });
    return () => {
      isOver = true;
      say(null);
    };
  }, [isOwn, say]);

  return {
    said,
    answerClick: () => say({ text: pickRandom((isOwn ? MECHANIC_DIALOGUES : GENERAL_MECHANIC_DIALOGUES).CLICK, answers) }),
    dismissBubble: dismiss,
  };
};
