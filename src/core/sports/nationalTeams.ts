/** The colour of each national team, by its name without blanks and accents. */
export const NATIONAL_TEAM_COLORS: Readonly<Partial<Record<string, string>>> = colorsByTeam({
  '#2EBE69': 'algeria brazil cameroon iran italy jordan mexico nigeria saudiarabia senegal southafrica',
  '#5FC6F2': 'argentina uruguay',
  '#1F7A4D': 'australia',
  '#EF4444':
    'austria canada chile croatia denmark egypt england iraq japan morocco norway paraguay peru poland portugal serbia southkorea spain switzerland tunisia turkiye turkey wales',
  '#F6C343': 'belgium colombia ecuador germany ghana sweden',
  '#2563EB':
    'bosniaandherzegovina cabo caboverde capeverde costarica curacao czechia czechrepublic drcongo france haiti panama scotland slovakia slovenia uzbekistan usa',
  '#F97316': 'cotedivoire ivorycoast netherlands',
  '#111827': 'newzealand',
  '#9F1239': 'qatar',
});

/**
 * Written as a function declaration because the colour table above calls it while the module is
 * still loading; hoisting makes that work, whereas a const arrow function in this place would
 * throw. The names must already be in the form that lookups use, lower case without blanks,
 * accents or signs, because nothing is normalized here.
 */
function colorsByTeam(teamsByColor: Record<string, string>): Record<string, string> {
  // Turns the table round: '#5FC6F2' with 'argentina uruguay' becomes argentina and uruguay, each
  // with '#5FC6F2'. The split is on one blank, so a doubled blank would add an empty name, and a
  // name under two colours would keep the later one.
  return Object.fromEntries(
    Object.entries(teamsByColor).flatMap(([color, teams]) => teams.split(' ').map((team) => [team, color])),
  );
}

/** Other names of the same teams, and the name that has the colour. */
export const NATIONAL_TEAM_ALIASES: Readonly<Partial<Record<string, string>>> = {
  bosniaherzegovina: 'bosniaandherzegovina',
  bosniaandherzegovina: 'bosniaandherzegovina',
  bosnia: 'bosniaandherzegovina',
  cape: 'capeverde',
  capeverdeislands: 'capeverde',
  cabo: 'caboverde',
  caboislands: 'caboverde',
  cabovert: 'caboverde',
  czechrepublic: 'czechia',
  czechrep: 'czechia',
  congodr: 'drcongo',
  congokinshasa: 'drcongo',
  democraticrepublicofcongo: 'drcongo',
  drcongo: 'drcongo',
  ivorycoast: 'cotedivoire',
  ctedivoire: 'cotedivoire',
  cotedivoire: 'cotedivoire',
  korearepublic: 'southkorea',
  republicofkorea: 'southkorea',
  southkorea: 'southkorea',
  rsa: 'southafrica',
  southafrica: 'southafrica',
  turkiye: 'turkiye',
  turkey: 'turkiye',
  unitedstates: 'usa',
  unitedstatesofamerica: 'usa',
  usa: 'usa',
};
