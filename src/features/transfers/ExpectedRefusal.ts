/** Something that the person can see and mend, such as too little money. It is shown to them, and reported to nobody. */
export class ExpectedRefusal extends Error {
  override name = 'ExpectedRefusal';
}
