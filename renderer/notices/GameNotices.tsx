import { useEffect } from 'react';
import { hasFlightResult, useFlightResult } from '../settlement/completedFlightResult.ts';
import { dismissWishOutcomeMessage } from '../state/wishOutcomes.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { CompanyReputationNotice } from './CompanyReputationNotice.tsx';
import { LeaseReturns } from './LeaseReturnModal.tsx';
import { LevelUpModal } from './LevelUpModal.tsx';
import { dismissLeaseReturnNotice } from './leaseReturns.ts';
import { closeLevelUp, followPlayerLevel, useLevelUp } from './levelUps.ts';
import { WishOutcomeDialog } from './WishOutcomeDialog.tsx';
import './notices.css';
import { dismissReputationRiseNotice, followReputation } from './reputationRises.ts';

/** Shows the notices that can appear over any screen of the game. */
export const GameNotices = () => {
  const { shown } = useLevelUp();
  const isFlightOver = useFlightResult(hasFlightResult);
  useEffect(() => followPlayerLevel(), []);
  useEffect(() => followReputation(), []);
  return (
    <>
      <ErrorBoundary name="level-up" as="dialog" onLeave={closeLevelUp}>
        {shown && <LevelUpModal {...shown} onClose={closeLevelUp} />}
      </ErrorBoundary>
      <ErrorBoundary name="reputation-rise" as="dialog" onLeave={dismissReputationRiseNotice}>
        <CompanyReputationNotice blocked={isFlightOver || shown !== null} />
      </ErrorBoundary>
      <ErrorBoundary name="lease-return" as="dialog" onLeave={dismissLeaseReturnNotice}>
        <LeaseReturns />
      </ErrorBoundary>
      <ErrorBoundary name="late-news" as="dialog" onLeave={dismissWishOutcomeMessage}>
        <WishOutcomeDialog />
      </ErrorBoundary>
    </>
  );
};
