/**
 * What honest services charge and round beyond what was shown. Some of it is known only once the money moves: a bridge keeps a
 * part or puts its fee on top, a network has become dearer. So every confirmation has some room for costs, once, for all that is
 * signed for it. Beyond that nothing leaves, and where more is needed, the person confirms the new figure.
 *
 * In the unit of the amount, of which `dollar` is one dollar: nothing for what is not counted in dollars.
 */
export const roomForCosts = (amount: bigint, dollar: bigint): bigint => amount / 20n + 2n * dollar;

/** What it usually costs at most to move so much from one place to another, over a bridge: 1 % and 50¢. */
export const usualTransferCost = (amount: bigint, dollar: bigint): bigint => amount / 100n + dollar / 2n;

/** In millionths of a dollar or of a share: services round both to hundredths, so that amounts this close are the same. */
export const ROUNDING = 10_000n;
