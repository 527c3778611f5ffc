import americanFootball from '@assets/images/share/american-football-game-background.webp';
import perpsLoss from '@assets/images/share/perps-share-loss-bg.webp';
import perpsProfit from '@assets/images/share/perps-share-profit-bg.webp';
import pnlBrainFry from '@assets/images/share/pnl-brain-fry-bg.webp';
import pnlCourtside from '@assets/images/share/pnl-courtside-bg.webp';
import pnlGoalkeeper from '@assets/images/share/pnl-goalkeeper-bg.webp';
import pnlHighRoller from '@assets/images/share/pnl-high-roller-bg.webp';
import pnlLunarPepe from '@assets/images/share/pnl-lunar-pepe-bg.webp';
import pnlMoon from '@assets/images/share/pnl-moon-bg.webp';
import pnlOracle from '@assets/images/share/pnl-oracle-bg.webp';
import pnlOvertime from '@assets/images/share/pnl-overtime-bg.webp';
import pnlPhotoFinish from '@assets/images/share/pnl-photo-finish-bg.webp';
import pnlReaper from '@assets/images/share/pnl-reaper-bg.webp';
import pnlTableBoss from '@assets/images/share/pnl-table-boss-bg.webp';
import pnlUnderdog from '@assets/images/share/pnl-underdog-bg.webp';
import predictionLoss from '@assets/images/share/prediction-share-loss-bg.webp';
import predictionProfit from '@assets/images/share/prediction-share-profit-bg.webp';
import predictionProfitLight from '@assets/images/share/prediction-share-profit-light-bg.webp';
import soccer from '@assets/images/share/world-cup-stadium-background.webp';
import type { ShareCardBackground } from '../cards/backgrounds';
import type { ShareCardSports } from '../cards/shareCard';
import type { PictureSource } from './picture';

// An import only names the file. It is read when something draws it.
const BACKGROUNDS: Readonly<Record<ShareCardBackground, PictureSource>> = {
  predictionProfit,
  predictionProfitLight,
  predictionLoss,
  perpsProfit,
  perpsLoss,
  pnlHighRoller,
  pnlOvertime,
  pnlReaper,
  pnlMoon,
  pnlBrainFry,
  pnlLunarPepe,
  pnlTableBoss,
  pnlOracle,
  pnlCourtside,
  pnlGoalkeeper,
  pnlPhotoFinish,
  pnlUnderdog,
};

/** The art of the app that stands behind a card. */
export const getBackgroundPicture = (name: ShareCardBackground): PictureSource => BACKGROUNDS[name];

/** The ground that a game is played on. Sports without a picture of their own have the football pitch. */
export const getSportsPicture = (sportType?: ShareCardSports['sportType']): PictureSource =>
  sportType === 'american-football' ? americanFootball : soccer;
