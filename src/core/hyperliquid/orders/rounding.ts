/** Cuts a price or a size to what the exchange accepts. Brings the exchange's library: for screens that load late. */
export { formatPrice as cutPrice, formatSize as cutSize } from '@nktkas/hyperliquid/utils';
