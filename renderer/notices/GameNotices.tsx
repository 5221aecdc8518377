import { useEffect } from 'react';
import { hasResult, useCompletion } from '../settlement/completion.ts';
import { confirmLateNews } from '../state/lateNews.ts';
import { Boundary } from '../widgets/Boundary.tsx';
import { CompanyReputationNotice } from './CompanyReputationNotice.tsx';
import { LateNewsDialog } from './LateNewsDialog.tsx';
import { LeaseReturns } from './LeaseReturnModal.tsx';
import { LevelUpModal } from './LevelUpModal.tsx';
import { confirmLeaseReturn } from './leaseReturns.ts';
import { closeLevelUp, followLevels, useLevelUp } from './levelUps.ts';
import './notices.css';
import { confirmReputationRise, followReputation } from './reputationRises.ts';

/** Shows the notices that can appear over any screen of the game. */
export const GameNotices = () => {
  const { shown } = useLevelUp();
  const isFlightOver = useCompletion(hasResult);
  useEffect(() => followLevels(), []);
  useEffect(() => followReputation(), []);
  return (
    <>
      <Boundary name="level-up" as="dialog" onLeave={closeLevelUp}>
        {shown && <LevelUpModal {...shown} onClose={closeLevelUp} />}
      </Boundary>
      <Boundary name="reputation-rise" as="dialog" onLeave={confirmReputationRise}>
        <CompanyReputationNotice blocked={isFlightOver || shown !== null} />
      </Boundary>
      <Boundary name="lease-return" as="dialog" onLeave={confirmLeaseReturn}>
        <LeaseReturns />
      </Boundary>
      <Boundary name="late-news" as="dialog" onLeave={confirmLateNews}>
        <LateNewsDialog />
      </Boundary>
    </>
  );
};
