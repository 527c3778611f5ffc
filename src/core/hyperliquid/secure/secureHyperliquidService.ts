import type { ExchangeClient } from '@nktkas/hyperliquid';
import { OwnerChangedError } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { NotReviewedError, type Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { loadClients } from '../loadClients';
import {
  executeHyperliquidAction,
  executeHyperliquidRelayStep,
  executeRelaySignPostFlow,
  walletSigner,
} from './relayStep';
import { noteSigner, signerMismatch, type TypedData, toActionWallet } from './signerGuard';

type AgentClientResolver = (expectedOwnerAddress?: string | null) => Promise<ExchangeClient | null>;

interface ExchangeClientOptions {
  /** The person's own wallet signs, never the agent. */
  forceUserWallet?: boolean;
  expectedOwnerAddress?: string | null;
  isTestnet?: boolean;
  httpTimeoutMs?: number;
  signatureChainId?: `0x${string}`;
}

/** Where the person's own wallet signs for Hyperliquid. */
export class SecureHyperliquidService {
  private resolver: AgentClientResolver | null = null;

  setAgentClientResolver(resolver: AgentClientResolver): void {
    this.resolver = resolver;
  }

  clearAgentClient(): void {
    this.resolver = null;
  }

  async signHyperliquidTypedData(
    typedData: TypedData,
    expectedAddress: string,
    review: Review<TypedData>,
  ): Promise<`0x${string}`> {
    const signer = await walletSigner(noteSigner());
    if (!sameEvmAddress(signer.address, expectedAddress)) throw signerMismatch();
    return signer.signTypedData(typedData, review);
  }

  /** Runs the operation once: with the unlocked agent if there is one, otherwise with the person's wallet. */
  async withHyperliquidExchangeClient<Result>(
    operation: (client: ExchangeClient) => Promise<Result>,
    { forceUserWallet, expectedOwnerAddress, ...clientOptions }: ExchangeClientOptions = {},
  ): Promise<Result> {
    if (!secureCoreService.isInitialized()) throw new Error('SDK not initialized');
    const work = noteSigner();
    if (!forceUserWallet && this.resolver) {
      const agentClient = await work.settle(this.resolver(expectedOwnerAddress).catch(() => null));
      if (agentClient) return operation(agentClient);
    }
    const signer = await walletSigner(work);
    if (expectedOwnerAddress && !sameEvmAddress(signer.address, expectedOwnerAddress)) {
      throw new Error('Trading session does not match the selected account.');
    }
    const { createExchangeClient } = await work.settle(loadClients());
    try {
      return await operation(createExchangeClient(toActionWallet(signer), clientOptions));
    } catch (error) {
      // The library wraps whatever a wallet throws, and callers must recognise these.
      const cause = error instanceof Error ? error.cause : undefined;
      const isKnown = [MPCAuthExpiredError, OwnerChangedError, NotReviewedError].some(
        (known) => cause instanceof known,
      );
      throw isKnown ? cause : error;
    }
  }

  readonly executeHyperliquidRelayStep = executeHyperliquidRelayStep;
  readonly executeRelaySignPostFlow = executeRelaySignPostFlow;
  readonly executeHyperliquidAction = executeHyperliquidAction;
}

export const secureHyperliquidService = new SecureHyperliquidService();

onSignedOut('hyperliquid agent resolver', () => secureHyperliquidService.clearAgentClient());
