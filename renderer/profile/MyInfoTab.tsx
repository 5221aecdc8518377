import { HubOfficeNotice } from '../company/HubOfficeNotice.tsx';
import { CareerCard } from './CareerCard.tsx';
import { DeskPicture } from './DeskPicture.tsx';
import { InventoryCard } from './InventoryCard.tsx';
import { LogbookCard } from './LogbookCard.tsx';
import './myInfo.css';
import { LevelCard, LicenceRatingCard, NameCard } from './NameLevelAndRatingCards.tsx';
import { SimBriefCard } from './SimBriefCard.tsx';

/** Shows the player's profile: who they are, what they own and all that they have flown. */
const MyInfoTab = () => (
  <main className="myinfo-tab">
    <DeskPicture />
    <HubOfficeNotice />
    <div className="pilot">
      <NameCard />
      <LevelCard />
      <LicenceRatingCard />
      <SimBriefCard />
      <InventoryCard />
    </div>
    <div className="career">
      <CareerCard />
      <LogbookCard />
    </div>
  </main>
);

export default MyInfoTab;
