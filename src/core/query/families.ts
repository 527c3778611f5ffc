/** The first element of every query key. Add a new family here, in alphabetical order. */
export type QueryFamily = 'hyperliquid' | 'portfolio' | 'prediction-cash';
