import { BaseService } from '../BaseService';

/** The person's favourite tokens. */
export class FavoritesService extends BaseService {
  addFavorite(tokenAddress: string, chain: string): Promise<unknown> {
    return this.post('/favorites', { tokenAddress, chain });
  }

  removeFavorite(tokenAddress: string): Promise<unknown> {
    return this.delete('/favorites', {}, { params: { tokenAddress } });
  }

  getFavorites(chain?: string): Promise<unknown> {
    return this.get('/favorites', { params: { chain } });
  }

  checkFavorite(tokenAddress: string, chain: string): Promise<unknown> {
    return this.get('/favorites/check', { params: { tokenAddress, chain } });
  }
}
