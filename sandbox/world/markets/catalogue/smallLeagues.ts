/*
 * Builds `SMALL_LEAGUES` once, as the module loads, from a table of leagues by sport. `KINDS`
 * gives what the leagues of a sport share, and `teamsOf` parses the one string of teams in each
 * row into names, colours and strengths. Order carries meaning at both levels: a team's place sets
 * its strength and colour, and a row's place sets the league's hour and shifts its colours.
 */
import type { League, Team } from './leagueModel.ts';

/**
 * The leagues that have a game every third day, with no more to bet on than who wins and the main lines. Feeds name
 * their teams and periods in all the ways that there are.
 */

const COLORS = ['#B91C1C', '#1D4ED8', '#15803D', '#7C3AED', '#C2410C', '#0F766E', '#A21CAF', '#334155'];

/**
 * What the leagues of one sport share. `lead` serves only to work out the strengths of the teams
 * and does not become part of the league.
 */
type Kind = Pick<League, 'motif' | 'scoring' | 'usualPoints' | 'minutes'> & {
  /** How far the strongest team is above the average. */
  lead: number;
};

/**
 * The weakest team gets 1 minus the lead, so a lead has to stay below 1 for strengths to remain
 * positive. At 0.2 they run from 1.2 down to 0.8, in basketball only from 1.03 to 0.97.
 */
const KINDS: Record<string, Kind> = {
  basketball: { motif: 'basketball', scoring: 'points', usualPoints: 82, minutes: 130, lead: 0.03 },
  football: { motif: 'sports', scoring: 'points', usualPoints: 23, minutes: 190, lead: 0.1 },
  baseball: { motif: 'sports', scoring: 'points', usualPoints: 4.4, minutes: 175, lead: 0.1 },
  hockey: { motif: 'sports', scoring: 'points', usualPoints: 3, minutes: 150, lead: 0.1 },
  soccer: { motif: 'sports', scoring: 'points', usualPoints: 1.35, minutes: 115, lead: 0.2 },
  tennis: { motif: 'tennis', scoring: 'sets', usualPoints: 1, minutes: 110, lead: 0.2 },
  // Three rounds, of which the judges give each to one side.
  mma: { motif: 'sports', scoring: 'maps', usualPoints: 1, minutes: 25, lead: 0.2 },
};

/** "Rosenborg RBK; Bodø/Glimt BOD; …", the strongest first. */
function teamsOf(list: string, lead: number, offset: number): Team[] {
  // The separator is a semicolon with one space; without the space two teams would run into one
  // entry.
  return list.split('; ').map((entry, index, all) => {
    const words = entry.split(' ');
    // The last word is the abbreviation and what `pop` leaves is the name, so a name may have
    // spaces and an abbreviation may not: "Miami (OH) M-OH" gives "Miami (OH)" and "M-OH".
    const abbreviation = words.pop() ?? '';
    // Strength falls in even steps: four teams with a lead of 0.2 get 1.2, 1.067, 0.933 and 0.8. A
    // list needs two teams or more, since a single one would divide 0 by 0 and get NaN. Colours go
    // in steps of 3 through a list of 8, which share no factor, so the first eight teams of a
    // league all differ; with offset 0 four teams take places 0, 3, 6 and 1.
    return {
      name: words.join(' '),
      abbreviation,
      color: COLORS[(index * 3 + offset) % COLORS.length] ?? '#334155',
      strength: Number((1 + lead - (2 * lead * index) / (all.length - 1)).toFixed(3)),
    };
  });
}

/**
 * Abbreviations need not be unique within a league, so they can't serve as keys: both Los Angeles
 * teams of the NFL row have LA, and both Dundee teams have DUN.
 */
type Row = readonly [id: string, name: string, teams: string];

/** By sport. */
const ROWS: Record<string, readonly Row[]> = {
  basketball: [
    ['wnba', 'WNBA', 'Las Vegas LVA; New York NYL; Seattle SEA; Chicago CHI'],
    ['ncaab', 'NCAA Basketball', 'Duke DUKE; North Carolina UNC; Miami MIA; Miami (OH) M-OH'],
    ['cbb', 'College Basketball', 'Texas TEX; Texas A&M TA&M; Indiana IND; Indiana State INST'],
    ['cwbb', "Women's College Basketball", 'Iowa IOWA; Iowa State ISU; UConn CONN; South Carolina SCAR'],
  ],
  football: [
    ['nfl', 'NFL', 'Denver Foxes DEN; Chicago Harriers CHI; Los Angeles Comets LA; Los Angeles Rangers LA'],
    ['cfb', 'College Football', 'Michigan MICH; Michigan State MSU; Oregon ORE; Oregon State ORST'],
  ],
  baseball: [
    ['mlb', 'MLB', 'New York Herons NYH; New York Anchors NYA; Boston Kites BOS; Houston Larks HOU'],
    ['kbo', 'KBO', 'Seoul Tigers SEO; Busan Gulls BUS; Daegu Lions DAE; Incheon Pilots INC'],
  ],
  hockey: [['nhl', 'NHL', 'Toronto Lynx TOR; Montréal Owls MTL; Boston Moose BOS; Vegas Otters VGK']],
  tennis: [['wta', 'WTA', 'Ana Kovač KOV; Mia Lindqvist LIN; Sofía Duarte DUA; Emi Tanaka TAN']],
  mma: [
    ['ufc', 'UFC', 'Rafael Moura MOU; Ivan Petrenko PET; Jamal Reid REI; Kenji Mori MOR'],
    ['mma', 'MMA', 'Luis Ortega ORT; Tom Barrow BAR; Ilir Hoxha HOX; Sean Doyle DOY'],
  ],
  soccer: [
    ['lal', 'La Liga', 'Real Madrid RMA; Atlético Madrid ATM; Real Sociedad RSO; Real Betis BET'],
    [
      'bun',
      'Bundesliga',
      'Bayern München FCB; Borussia Dortmund BVB; Borussia Mönchengladbach BMG; 1. FC Köln KOE',
    ],
    ['sea', 'Serie A', 'Inter INT; AC Milan MIL; Roma ROM; Lazio LAZ'],
    ['fl1', 'Ligue 1', 'Paris Saint-Germain PSG; Saint-Étienne STE; Paris FC PFC; Toulouse TFC'],
    ['mls', 'MLS', 'Los Angeles FC LAFC; LA Galaxy LAG; New York City FC NYC; New York Red Bulls RBNY'],
    ['ucl', 'Champions League', 'Barcelona BAR; Bayern München FCB; Benfica SLB; Galatasaray GAL'],
    ['uel', 'Europa League', 'Roma ROM; Porto FCP; Rangers RAN; Ferencváros FTC'],
    ['col', 'Conference League', 'Fiorentina FIO; Gent GNT; Legia Warszawa LEG; Rapid Wien RAP'],
    ['efl', 'EFL Championship', 'Leeds LEE; Norwich NOR; Sheffield United SHU; Sheffield Wednesday SHW'],
    ['ere', 'Eredivisie', 'PSV PSV; Ajax AJA; Feyenoord FEY; Utrecht UTR'],
    ['por', 'Primeira Liga', 'Sporting CP SCP; Benfica SLB; Sporting Braga SCB; Vitória Guimarães VSC'],
    ['lig', 'Liga MX', 'América AME; Tigres TIG; Atlas ATS; Atlético San Luis ASL'],
    ['tur', 'Süper Lig', 'Galatasaray GAL; Fenerbahçe FEN; Beşiktaş BJK; Kasımpaşa KAS'],
    ['rus', 'Russian Premier League', 'Zenit ZEN; Spartak Moscow SPM; CSKA Moscow CSM; Dynamo Moscow DYM'],
    ['den', 'Superligaen', 'København FCK; Brøndby BIF; Midtjylland FCM; Nordsjælland FCN'],
    ['nor', 'Eliteserien', 'Bodø/Glimt BOD; Tromsø TIL; Rosenborg RBK; Brann BRA'],
    ['bel', 'Belgian Pro League', 'Club Brugge CLB; Cercle Brugge CER; Anderlecht AND; Genk GNK'],
    ['sco', 'Scottish Premiership', 'Celtic CEL; Rangers RAN; Dundee United DUN; Dundee DUN'],
    ['gre', 'Super League Greece', 'Olympiacos OLY; PAOK PAO; AEK Athens AEK; Panathinaikos PAN'],
    ['sui', 'Swiss Super League', 'Young Boys YB; Basel BAS; Zürich FCZ; Grasshopper Zürich GCZ'],
    ['ukr', 'Ukrainian Premier League', 'Shakhtar Donetsk SHA; Dynamo Kyiv DYK; Zorya ZOR; Kryvbas KRY'],
    ['aut', 'Austrian Bundesliga', 'Salzburg SAL; Rapid Wien RAP; Austria Wien AUW; Sturm Graz STU'],
    ['pol', 'Ekstraklasa', 'Legia Warszawa LEG; Lech Poznań LPO; Śląsk Wrocław SLA; ŁKS Łódź LKS'],
    [
      'cze1',
      'Czech First League',
      'Slavia Praha SLP; Sparta Praha SPP; Viktoria Plzeň PLZ; Baník Ostrava BAN',
    ],
    ['rou1', 'SuperLiga', 'FCSB FCSB; CFR Cluj CFR; Universitatea Cluj UCJ; Universitatea Craiova UCV'],
    [
      'wsl',
      "Women's Super League",
      'Chelsea Women CHE; Arsenal Women ARS; Manchester City Women MCI; Manchester United Women MUN',
    ],
    ['efa', 'EFL Cup', 'Liverpool LIV; Everton EVE; Nottingham Forest NFO; Notts County NCO'],
    ['fac', 'FA Cup', 'Manchester City MCI; Manchester United MUN; Newcastle NEW; Sunderland SUN'],
    ['cdr', 'Copa del Rey', 'Barcelona BAR; Espanyol ESP; Athletic Club ATH; Alavés ALA'],
    ['cde', 'Coupe de France', 'Marseille OM; Lyon OL; Monaco ASM; Saint-Étienne STE'],
    ['dfb', 'DFB-Pokal', 'Bayer Leverkusen B04; Schalke 04 S04; Hamburger SV HSV; FC St. Pauli STP'],
    ['itc', 'Coppa Italia', 'Juventus JUV; Torino TOR; Napoli NAP; Atalanta ATA'],
    ['ssc', 'Scottish League Cup', 'Hearts HEA; Hibernian HIB; Aberdeen ABE; St Mirren STM'],
    ['spl', 'Saudi Pro League', 'Al-Hilal HIL; Al-Nassr NAS; Al-Ittihad ITT; Al-Ahli AHL'],
    ['afc', 'AFC Champions League', 'Ulsan ULS; Kawasaki Frontale KAW; Al-Sadd SAD; Buriram BUR'],
    ['bra', 'Brasileirão', 'Flamengo FLA; Fluminense FLU; Atlético Mineiro CAM; Athletico Paranaense CAP'],
    ['bra2', 'Brasileirão Série B', 'Sport Recife SPT; Santa Cruz STC; Ceará CEA; Goiás GOI'],
  ],
};

/**
 * Matched by id and not by sport: `mls` is here though other soccer leagues are not, and `kbo` is
 * missing though it is baseball. An id that changes in `ROWS` has to change here too, or its
 * league silently loses the away-first order.
 */
const AMERICAN = 'wnba ncaab cbb cwbb nfl cfb mlb nhl mls'.split(' ');

export const SMALL_LEAGUES: readonly League[] = Object.entries(ROWS).flatMap(([sport, rows]) => {
  // The cast hides that a sport in `ROWS` may have no entry in `KINDS`; taking `undefined` apart
  // here would throw while the module loads.
  const { lead, ...kind } = KINDS[sport] as Kind;
  // The index starts anew with each sport. A row put in the middle moves the hours and colours of
  // the rows after it.
  return rows.map(([id, name, teams], index): League => {
    // Hours run 13, 18, 23, 4, 9 and so on, and repeat only after 24 rows, so soccer's 25th row,
    // `rou1`, is back at 13. Where an id is not in a list, spreading `false` adds no key at all,
    // so `order` and `hasNicknames` are absent and not false.
    return {
      ...kind,
      id,
      name,
      sport,
      hours: [(index * 5 + 13) % 24],
      isSmall: true,
      ...(AMERICAN.includes(id) && { order: 'away-first' }),
      ...(['nfl', 'mlb', 'kbo', 'nhl'].includes(id) && { hasNicknames: true }),
      teams: teamsOf(teams, lead, index),
    };
  });
});
