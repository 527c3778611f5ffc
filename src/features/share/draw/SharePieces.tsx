import { View } from 'react-native';
import { Specimen } from '@/ui/gallery/Specimen';
import { SHARE_CARD_BACKGROUND_OPTIONS } from '../cards/backgrounds';
import { hasBackgroundChoice } from './cardLayouts';
import { SHARE_CARD_FIXTURES } from './fixtures';
import { ShareCard, type ShareCardProps } from './ShareCard';

const SENDER = {
  username: 'nils.holgersson',
  referralCode: 'NILS7',
  cashbackRate: 0.1,
  shareUrl: 'https://nuvra.app/prediction/btc-100k-friday?ref=NILS7&share_type=prediction-position',
};
const ON_PICTURES = SHARE_CARD_FIXTURES.filter(({ card }) => hasBackgroundChoice(card));

/** Every layout of a shared card, as it is and without its amounts, and one card on each picture. */
export function SharePieces() {
  return (
    <>
      {SHARE_CARD_FIXTURES.flatMap(({ id, title, card }) => [
        <CardOnShow key={id} name={title} id={id} card={card} />,
        <CardOnShow
          key={`${id}.hidden`}
          name={`${title}, amounts hidden`}
          id={`${id}.hidden`}
          card={card}
          hideSensitive
        />,
      ])}
      {SHARE_CARD_BACKGROUND_OPTIONS.flatMap(({ id, label }, index) => {
        const card = ON_PICTURES[index % ON_PICTURES.length]?.card;
        return card ? <CardOnShow key={id} name={label} id={id} card={card} backgroundId={id} /> : [];
      })}
    </>
  );
}

function CardOnShow({ name, id, ...card }: ShareCardProps & { name: string; id: string }) {
  return (
    <Specimen name={name}>
      <View testID={`gallery.shareCard.${id}`}>
        <ShareCard {...SENDER} {...card} />
      </View>
    </Specimen>
  );
}
