import { soccerGame } from './hubGame.fixture';
import { resolveMoneylineMarkets } from './moneyline';

/** Home and away as the feed calls them; then what their markets call them, where that differs. */
const CLUBS: [home: string, away: string, homeAsked?: string, awayAsked?: string][] = [
  // One name stands in the other.
  ['Independiente', 'Independiente Rivadavia'],
  ['Barcelona SC', 'Barcelona'],
  ['Club América', 'América de Cali', 'América'],
  ['Racing Club', 'Racing Club de Montevideo', 'Racing'],
  ['Atlético Nacional S.A.', 'Nacional', 'Atletico Nacional'],
  ['Dundee United FC', 'Dundee', 'Dundee United'],
  ['Guinea-Bissau', 'Guinea'],
  ['Equatorial Guinea', 'Guinea'],
  ['Congo', 'DR Congo'],
  ['Texas', 'Texas A&M'],
  // They share a word, and the market leaves out the other one.
  ['Inter Milan', 'AC Milan', 'Inter', 'Milan'],
  ['Inter', 'AC Milan', 'Inter Milan'],
  ['Real Sociedad de Fútbol', 'Real Madrid', 'Real Sociedad'],
  ['Atlético de Madrid', 'Real Madrid CF', 'Atletico', 'Madrid'],
  ['Borussia Dortmund', 'Borussia Mönchengladbach', 'Borussia Dortmund', "Borussia M'gladbach"],
  ['Universitatea Cluj', 'CFR Cluj', 'U Cluj'],
  ['D.C. United', 'Atlanta United FC', 'DC United'],
  ['Newcastle', 'Manchester United', 'Newcastle United'],
  ['Sporting CP', 'SC Braga', 'Sporting Lisbon', 'Sporting Braga'],
  ['Paris Saint-Germain', 'Paris FC', 'PSG'],
  ["Hapoel Be'er Sheva", 'Hapoel Tel Aviv', 'Hapoel Beer Sheva'],
  ['CSKA 1948', 'CSKA Sofia'],
  ['Tokyo Verdy', 'FC Tokyo'],
  ['Al-Ahli', 'Al-Ittihad', 'Al Ahli', 'Al Ittihad'],
  // A number that could be the day of the game.
  ['FC Schalke 04', 'Bayer 04 Leverkusen', 'Schalke', 'Leverkusen'],
  ['1. FC Köln', '1. FSV Mainz 05', 'Koln', 'Mainz'],
  // Letters that not every feed has.
  ['Bodø/Glimt', 'Tromsø IL', 'Bodo/Glimt', 'Tromso'],
  ['Brøndby IF', 'FC København', 'Brondby', 'Kobenhavn'],
  ['Śląsk Wrocław', 'ŁKS Łódź', 'Slask Wroclaw', 'LKS Lodz'],
  ['Kasımpaşa', 'İstanbul Başakşehir', 'Kasimpasa', 'Istanbul Basaksehir'],
  ['Breiðablik', 'Þór Akureyri', 'Breidablik', 'Thor Akureyri'],
  ['Зенит', 'Спартак'],
  ['横浜F・マリノス', '浦和レッズ'],
];

test.each(CLUBS)(
  '%s against %s: nobody buys the opponent',
  (home, away, homeAsked = home, awayAsked = away) => {
    const ask = (name: string) => `Will ${name} win on 2026-04-05?`;
    const draw = `Will ${home} vs. ${away} end in a draw?`;
    const questionsOf = (...asked: string[]) => {
      const { homeMarket, awayMarket, drawMarket } = resolveMoneylineMarkets(soccerGame(home, away, asked));
      return [homeMarket, awayMarket, drawMarket].map((market) => market?.question);
    };
    const forHome = ask(homeAsked);
    const forAway = ask(awayAsked);
    expect(questionsOf(forHome, draw, forAway)).toEqual([forHome, forAway, draw]);
    expect(questionsOf(forAway, forHome, draw)).toEqual([forHome, forAway, draw]);
    // With one market gone, the other is no stand-in.
    for (const rest of [[draw], []]) {
      expect(questionsOf(forHome, ...rest)[1]).toBeUndefined();
      expect(questionsOf(forAway, ...rest)[0]).toBeUndefined();
    }
  },
);

test.each([
  ['Nacional', 'Nacional', ['Will Nacional win?', 'Will Nacional win?'], []],
  [
    'Arsenal',
    'Tottenham Hotspur',
    ['Will Tottenham Hotspur beat Arsenal?', 'Will Arsenal beat Tottenham Hotspur?'],
    [1, 0],
  ],
  ['Arsenal', 'Chelsea', ['Will Arsenal win?', 'Will Arsenal win by two?'], [0]],
])('%s against %s, asked as %j', (home, away, questions, [forHome, forAway]) => {
  const { homeMarket, awayMarket } = resolveMoneylineMarkets(soccerGame(home, away, questions));
  const idOf = (index?: number) => (index === undefined ? undefined : `m${index}`);
  expect([homeMarket?.id, awayMarket?.id]).toEqual([idOf(forHome), idOf(forAway)]);
});
