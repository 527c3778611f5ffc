// Every run begins at the same moment, and so meets the same games, rounds and posts. `DAYS_AHEAD=3 npm test` runs the
// tests as on another day: whether they pass must not hang on the day either.
const DAY = 86_400_000;
const start = Date.UTC(2026, 11, 28, 13, 15) + Number(process.env.DAYS_AHEAD ?? 0) * DAY;

const Present = Date;
const ahead = start - Present.now();
global.Date = class extends Present {
  constructor(...parts) {
    super(...(parts.length > 0 ? parts : [Present.now() + ahead]));
  }
  static now() {
    return Present.now() + ahead;
  }
};
