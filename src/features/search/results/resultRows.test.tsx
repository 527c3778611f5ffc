/*
 * Searches for three words as a guest and passes each page to the code that reads it: the rows,
 * the buy payloads of their outcomes, the merging of pages and the next offset. The test then
 * checks which fields the helper has put on record.
 */
import { findAnswerCosts } from '@test/altered';
import { startTestApp } from '@test/testApp';
import { fetchPredictionSmartSearch } from '../answers/searchClient';
import { getNextSearchOffset, mergeSearchPages } from '../answers/searchQueries';
import { PredictionSmartSearchResultRow } from './PredictionSmartSearchResultRow';
import { buildQuickBuyPayload } from './quickBuy';

const ignore = () => undefined;

test.each(['mayor', 'bitcoin', 'lakers'])(
  'what is found for "%s" is drawn from what can be read of it',
  async (query) => {
    await startTestApp({ user: 'guest' });
    const { all, record } = await findAnswerCosts(
      () => fetchPredictionSmartSearch({ query, limit: 2, includeCombos: true }),
      (page) => [
        ...page.data.map((result) => (
          <PredictionSmartSearchResultRow
            key={result.id}
            result={result}
            onPress={ignore}
            onQuickOutcomePress={ignore}
          />
        )),
        page.data.flatMap((result) =>
          (result.quickOutcomes ?? []).map((outcome) => buildQuickBuyPayload(result, outcome)),
        ),
        mergeSearchPages({ pages: [page] }),
        getNextSearchOffset(page),
      ],
    );
    expect(all).toEqual(['success', 'data']);
    // What can't be told by its name can't be chosen.
    const named = record.filter((field) => !/\.(id|slug|label|title|type|value)$/.test(field));
    // A field is judged by its ending alone: one that ends in ".title" is dropped, one that ends
    // in ".price" would stay in this list and fail the test.
    expect(named).toEqual([]);
  },
);
