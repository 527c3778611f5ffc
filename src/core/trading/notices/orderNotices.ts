/** The stages of one order are one notice: under this name each takes the place of the one before. */
export const nameOrderNotice = (orderId: string): string => `order-${orderId.toLowerCase()}`;
