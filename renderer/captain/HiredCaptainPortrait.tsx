import { useState } from 'react';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { IdleCharacterPortrait } from '../characters/IdleCharacterPortrait.tsx';
import { NamePlate } from '../characters/NamePlate.tsx';
import { useCharacterBubbleLayout } from '../characters/useCharacterBubbleLayout.ts';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../looks/staffLook.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { getCachedMetar } from '../weather/metarCache.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { findHiredCaptainOnBoard } from './findHiredCaptainOnBoard.ts';
import './captain.css';
import { useCaptainSpeech } from './useCaptainSpeech.ts';

const CaptainOnBoard = ({ captain }: { readonly captain: HiredEmployee }) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  // Makes React render the captain again when a new weather report has arrived.
  useWeatherScene();
  const { line, answerClick } = useCaptainSpeech(getCachedMetar(icao)?.flightCat);
  const [figure, setFigure] = useState<HTMLElement | null>(null);
  const picture = charImgSrc(captain) ?? FALLBACK_CHARACTER_IMAGE;
  useCharacterBubbleLayout(figure?.parentElement ?? null, line, picture, 'main');
  return (
    <>
      <button type="button" className="captain-figure" ref={setFigure} onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={getEmpName(captain) ?? ''} />
      </button>
      <NamePlate employee={captain} />
      {line && (
        <p key={line} className="captain-bubble speech-bubble">
          {line}
        </p>
      )}
    </>
  );
};

/**
 * Shows the captain of the aircraft that the player has boarded. This must be a direct child of the home screen's grid, because
 * the speech bubble avoids the other panels in that grid.
 */
export const HiredCaptainPortrait = () => {
  const player = usePlayerStore();
  const employees = useStaffStore((staff) => staff.employees);
  const captain = findHiredCaptainOnBoard(player, employees);
  return captain && <CaptainOnBoard key={captain.hired_id} captain={captain} />;
};
