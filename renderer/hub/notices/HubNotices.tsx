import { useEffect } from 'react';
import { hasResult, useCompletion } from '../../mission/settlement/completion.ts';
import { CompanyReputationNotice } from './CompanyReputationNotice.tsx';
import { LateNewsDialog } from './LateNewsDialog.tsx';
import { LeaseReturns } from './LeaseReturnModal.tsx';
import { LevelUpModal } from './LevelUpModal.tsx';
import { closeLevelUp, followLevels, useLevelUp } from './levelUps.ts';
import './notices.css';
import { followReputation } from './reputationRises.ts';

/** What the player is told wherever he is, one after the other. */
export const HubNotices = () => {
  const { shown } = useLevelUp();
  const isFlightOver = useCompletion(hasResult);
  useEffect(() => followLevels(), []);
  useEffect(() => followReputation(), []);
  return (
    <>
      {shown && <LevelUpModal {...shown} onClose={closeLevelUp} />}
      <CompanyReputationNotice blocked={isFlightOver || shown !== null} />
      <LeaseReturns />
      <LateNewsDialog />
    </>
  );
};
