/** A page in a browser is in no store. */
export const canRequestStoreReview = async (): Promise<boolean> => false;

export async function requestStoreReview(): Promise<void> {}
