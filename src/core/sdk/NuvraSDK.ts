import { AppService } from './account/AppService';
import { UserService } from './account/UserService';
import type { NuvraSDKConfig, SdkConnection } from './BaseService';
import { BridgeService } from './chainPlatform/BridgeService';
import { ChainPlatformService } from './chainPlatform/ChainPlatformService';
import { GaslessService } from './chainPlatform/GaslessService';
import { RefundService } from './chainPlatform/RefundService';
import { SwapService } from './chainPlatform/SwapService';
import { formatters } from './formatters';
import { FundingService } from './funding/FundingService';
import { RampService } from './funding/RampService';
import { CopyTradingService } from './predictions/CopyTradingService';
import { PredictionMarketService } from './predictions/PredictionMarketService';
import { PredictionService } from './predictions/PredictionService';
import { SportsService } from './predictions/SportsService';
import { UpOrDownService } from './predictions/UpOrDownService';
import { PriceAlertsService } from './prices/PriceAlertsService';
import { PriceService } from './prices/PriceService';
import { AffiliateService } from './rewards/AffiliateService';
import { RewardsService } from './rewards/RewardsService';
import { XPCalculator } from './rewards/XPCalculator';
import { XPService } from './rewards/XPService';
import type { SecureStorageAdapter } from './secureStorage';
import { WalletQuickUnlockSessionManager } from './seedWallet/WalletQuickUnlockSessionManager';
import { WalletService } from './seedWallet/WalletService';
import { FavoritesService } from './tokens/FavoritesService';
import { GasService } from './tokens/GasService';
import { SocialService } from './tokens/SocialService';
import { TokenService } from './tokens/TokenService';
import { TransactionsService } from './tokens/TransactionsService';

/** Every call to the backend: one object, one service for each area. The app builds exactly one. */
export class NuvraSDK implements SdkConnection {
  static readonly formatters = formatters;

  readonly config: NuvraSDKConfig;
  readonly affiliate: AffiliateService;
  /** Seed wallets of earlier versions; no flow reaches them. */
  readonly wallet: WalletService;
  readonly walletSession: WalletQuickUnlockSessionManager;
  readonly tokens: TokenService;
  readonly favorites: FavoritesService;
  readonly funding: FundingService;
  readonly ramp: RampService;
  readonly bridge: BridgeService;
  readonly chainPlatform: ChainPlatformService;
  readonly prices: PriceService;
  readonly priceAlerts: PriceAlertsService;
  readonly transactions: TransactionsService;
  readonly swap: SwapService;
  readonly app: AppService;
  readonly user: UserService;
  readonly gas: GasService;
  readonly rewards: RewardsService;
  readonly refund: RefundService;
  /** Links accounts of other services. */
  readonly social: SocialService;
  readonly copyTrading: CopyTradingService;
  readonly predictionMarkets: PredictionMarketService;
  readonly polymarketTrading: PredictionService;
  readonly sports: SportsService;
  readonly upOrDown: UpOrDownService;
  readonly gasless: GaslessService;
  readonly xpService: XPService;
  /** Settles when the XP rules have been asked for; never rejects. */
  readonly xpReady: Promise<void>;
  /** Estimates XP on the device; absent until its rules have arrived. */
  xp?: XPCalculator;

  constructor(config: NuvraSDKConfig, secureStorage: SecureStorageAdapter) {
    this.config = config;
    this.affiliate = new AffiliateService(this);
    this.wallet = new WalletService(this, secureStorage);
    this.walletSession = new WalletQuickUnlockSessionManager(secureStorage);
    this.tokens = new TokenService(this);
    this.favorites = new FavoritesService(this);
    this.funding = new FundingService(this);
    this.ramp = new RampService(this);
    this.bridge = new BridgeService(this);
    this.chainPlatform = new ChainPlatformService(this);
    this.prices = new PriceService(this);
    this.priceAlerts = new PriceAlertsService(this);
    this.transactions = new TransactionsService(this);
    this.swap = new SwapService(this);
    this.app = new AppService(this);
    this.user = new UserService(this);
    this.gas = new GasService(this);
    this.rewards = new RewardsService(this);
    this.refund = new RefundService(this);
    this.social = new SocialService(this);
    this.copyTrading = new CopyTradingService(this);
    this.predictionMarkets = new PredictionMarketService(this);
    this.polymarketTrading = new PredictionService(this, 'polymarket');
    this.sports = new SportsService(this);
    this.upOrDown = new UpOrDownService(this);
    this.gasless = new GaslessService(this);
    this.xpService = new XPService(this);
    this.xpReady = this.loadXpRules();
  }

  getConfig(): NuvraSDKConfig {
    return this.config;
  }

  async getAccessToken(): Promise<string | null> {
    return (await this.config.auth?.getAccessToken()) ?? null;
  }

  async refreshAccessToken(refusedToken: string): Promise<string | null> {
    return (await this.config.auth?.onUnauthorized?.(refusedToken)) ?? null;
  }

  private async loadXpRules(): Promise<void> {
    try {
      const { success, data } = await this.rewards.getXpConfig();
      if (success && data) this.xp = new XPCalculator(data);
    } catch {
      // Without the rules nobody quotes XP; callers then show none.
    }
  }
}
