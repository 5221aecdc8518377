import { type ReactNode, useId } from 'react';
import { getEffectiveCategory } from '../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { handleAbandon } from '../settlement/abandonCurrentMission.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { requiredCategory } from './aircraftMismatch.ts';

interface NoticeProps {
  readonly title: string;
  readonly button: string;
  readonly onConfirm: () => void;
  readonly children: ReactNode;
}

const Notice = ({ title, button, onConfirm, children }: NoticeProps) => {
  const text = useId();
  return (
    <Dialog label={title} describedBy={text}>
      <h2>⚠️ {title}</h2>
      <div id={text} className="dialog-text">
        {children}
      </div>
      <footer>
        <button type="button" className="primary" onClick={onConfirm}>
          {button}
        </button>
      </footer>
    </Dialog>
  );
};

/** Warns during a check ride that the aircraft has the wrong category, so that the player won't get the rating. */
export const WrongAircraftCategoryWarning = () => {
  const mission = useShownMission();
  const { recognised, isAircraftMismatch } = useUnsavedFlightState();
  const isAirborne = useSimConnectStore(({ flightData }) => flightData?.onGround === false);
  if (!mission.isCheckRide || !isAirborne || !recognised?.matched || !isAircraftMismatch) return null;
  const flown = getEffectiveCategory(recognised.category, recognised.engine_count, console.warn);
  const required = requiredCategory(mission);
  return (
    <p className="wrong-category" role="alert">
      {t('mas_wrong_cat_pre')}
      <b>{flown}</b>
      {t('mas_wrong_cat_mid')}
      <b>{flown === 'Airliner' && required === 'Airliner' ? t('crm_airliner_aircraft') : required}</b>
      <br />
      {t('mas_wrong_cat_hint')}
    </p>
  );
};

/** Shows why the flight no longer counts, or that the server has refused a request or hasn't answered it yet. */
export const FlightDialogs = ({ onBack }: { readonly onBack: () => void }) => {
  const { cheatWarning, notice } = useUnsavedFlightState();
  const { isCheckRide } = useShownMission();
  if (notice) {
    return (
      <Notice
        title={t(notice.title)}
        button={t('mas_confirm')}
        onConfirm={() => useUnsavedFlightState.setState({ notice: null })}
      >
        {notice.lines.map((line) => (
          <p key={line}>{t(line)}</p>
        ))}
        <p className="hint">{notice.code}</p>
      </Notice>
    );
  }
  if (!cheatWarning) return null;
  const warnings = {
    slew: ['mas_slew_title', 'mas_slew_body1'],
    teleport: ['mas_teleport_title', 'mas_teleport_1', 'mas_teleport_2'],
    unseen: ['mas_mission_fail_title', 'app_quit_in_flight'],
  } as const;
  const [title, ...lines] = warnings[cheatWarning];
  return (
    <Notice title={t(title)} button={t('mas_slew_cancel')} onConfirm={() => void handleAbandon(onBack)}>
      {lines.map((line) => (
        <p key={line}>{t(line)}</p>
      ))}
      <p>
        {t('mas_cancelled_pre')}
        <b className="error">{t('mas_cancelled_word')}</b>
        {t('mas_cancelled_post')}
      </p>
      {isCheckRide && <p>{t('mas_cr_fail_again')}</p>}
    </Notice>
  );
};
