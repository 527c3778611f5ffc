import { isTennisGame } from '@/core/sports/gameTexts';
import type { HubGame } from '@/core/sports/hubGame';
import { normalizeWords } from '@/core/words';
import type { InfoDetailPayload } from '@/features/settings/infoDetail/InfoDetailContent';
import { t } from '@/ui/language';
import type { TerminalMarketSection } from '../sections';

/** What a section's markets are about, and how they work. */

export type SectionInfo = Required<InfoDetailPayload>;

type Named = Pick<TerminalMarketSection, 'id'>;

/** The id holds the feed's own name of the kind; the title is in the person's language. */
const textOf = ({ id }: Named) => normalizeWords(id);

export const isSpreadSection = (section: Named): boolean => /spread|handicap/.test(textOf(section));

export const isTeamTotalSection = (section: Named): boolean => textOf(section).includes('team total');

/** Totals of the score, of the whole game or a part of it. Others count corners, cards, the games of a set or rounds. */
export const isTotalSection = (section: Named, game: HubGame): boolean =>
  /^(\w+ (half|quarter|period) )?totals$/.test(textOf(section)) &&
  !isTennisGame(game) &&
  !/^(ufc|mma)$/i.test(game.league);

export function getMarketSectionInfo(section: Named, game: HubGame): SectionInfo | undefined {
  const teams = { home: game.homeTeam.name, away: game.awayTeam.name };
  if (isSpreadSection(section)) {
    return {
      title: t('sports.help.spread.title', 'How spread works'),
      summary: t('sports.help.spread.summary', 'Each row shows one handicap and its opposite side.'),
      description: t(
        'sports.help.spread.text',
        'A spread gives one side a head start and makes the bet about winning margin, not just who wins.',
      ),
      bullets: [
        t('sports.help.spread.minus', 'A -2.5 spread means that team must win by 3 or more.'),
        t(
          'sports.help.spread.plus',
          'A +2.5 spread means that team can lose by 1 or 2, tie if ties are possible, or win outright.',
        ),
        t(
          'sports.help.spread.price',
          'The price is the current market cost. If the outcome resolves true, each share pays $1; otherwise it pays $0.',
        ),
      ],
      note: t(
        'sports.help.spread.example',
        'Example: {{home}} -2.5 only wins if {{home}} beats {{away}} by at least 3.',
        teams,
      ),
    };
  }
  if (isTeamTotalSection(section)) {
    return {
      title: t('sports.help.teamTotals.title', 'How team totals work'),
      summary: t('sports.help.teamTotals.summary', "Team total only counts one team's score."),
      description: t(
        'sports.help.teamTotals.text',
        'The line is the threshold for the named team, not the whole game. Pick Over if you think that team clears the line, or Under if it stays below.',
      ),
      bullets: [
        t('sports.help.teamTotals.over', 'Over 1.5 wins if that team scores 2 or more.'),
        t('sports.help.teamTotals.under', 'Under 1.5 wins if that team scores 0 or 1.'),
        t(
          'sports.help.teamTotals.label',
          'Use the team label above the lines to see which team each threshold applies to.',
        ),
      ],
      note: t(
        'sports.help.teamTotals.note',
        'Team totals can win or lose even if the match result goes the other way.',
      ),
    };
  }
  if (isTotalSection(section, game)) {
    return {
      title: t('sports.help.totals.title', 'How totals work'),
      summary: t('sports.help.totals.summary', 'Total is the combined score for both teams.'),
      description: t(
        'sports.help.totals.text',
        'The line is the score threshold. Pick Over if you think the final combined score will be above it, or Under if it will be below it.',
      ),
      bullets: [
        t('sports.help.totals.over', 'Over 2.5 wins when the combined final score is 3 or more.'),
        t('sports.help.totals.under', 'Under 2.5 wins when the combined final score is 0, 1, or 2.'),
        t(
          'sports.help.totals.half',
          'Half-point lines avoid pushes, so the market resolves either Over or Under.',
        ),
      ],
      note: t(
        'sports.help.totals.example',
        'Example: {{home}} 2, {{away}} 1 is 3 combined, so Over 2.5 wins.',
        teams,
      ),
    };
  }
  if (!textOf(section).includes('exact score')) return undefined;
  return {
    title: t('sports.help.exactScore.title', 'How exact score works'),
    summary: t('sports.help.exactScore.summary', 'Pick the final score, then buy Yes for that scoreline.'),
    description: t(
      'sports.help.exactScore.text',
      "Each slider sets one team's final score. The selected score card wins only if the game ends exactly at that score.",
    ),
    bullets: [
      t(
        'sports.help.exactScore.example',
        '2-0 means {{home}} finishes with 2 and {{away}} finishes with 0.',
        teams,
      ),
      t('sports.help.exactScore.listed', 'If a different listed score happens, that scoreline wins instead.'),
      t(
        'sports.help.exactScore.other',
        'Other wins only for final scores outside the listed scorelines, when the market offers it.',
      ),
    ],
    note: t(
      'sports.help.exactScore.note',
      'Exact score is more specific than match result, so prices can move sharply during the game.',
    ),
  };
}
