/** Await this before importing a file that draws with Skia. On the phone the engine is part of the app. */
export async function loadSkia(): Promise<void> {}
