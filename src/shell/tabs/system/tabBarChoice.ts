/** The app draws its own bar, but on iPhones whose system has one of liquid glass. */
export function shouldUseCustomGlobalTabBar(platform: string, isLiquidGlassAvailable: boolean): boolean {
  return platform !== 'ios' || !isLiquidGlassAvailable;
}

/** The style of a screen in the system's tabs. Our own background shows through on iPhones. */
export function getNativeTabScreenStyle(platform: string): { backgroundColor?: string } {
  return platform === 'ios' ? { backgroundColor: 'transparent' } : {};
}
