import type { ComponentType } from 'react';
import { BrandPieces } from './pieces/BrandPieces';
import { ButtonPieces } from './pieces/ButtonPieces';
import { CardPieces } from './pieces/CardPieces';
import { ChartPieces } from './pieces/ChartPieces';
import { ChoicePieces } from './pieces/ChoicePieces';
import { ColorPieces } from './pieces/ColorPieces';
import { GlassPieces } from './pieces/GlassPieces';
import { InputPieces } from './pieces/InputPieces';
import { KeyboardPieces } from './pieces/KeyboardPieces';
import { MotionPieces } from './pieces/MotionPieces';
import { NoticePieces } from './pieces/NoticePieces';
import { PricePieces } from './pieces/PricePieces';
import { RowPieces } from './pieces/RowPieces';
import { SheetPieces } from './pieces/SheetPieces';
import { SlidePieces } from './pieces/SlidePieces';
import { TokenPieces } from './pieces/TokenPieces';
import { TypePieces } from './pieces/TypePieces';

export interface GallerySection {
  id: string;
  title: string;
  Pieces: ComponentType;
}

/** The gallery, top to bottom. A new piece of the kit gets a file in `pieces/` and its line here. */
export const sections: readonly GallerySection[] = [
  { id: 'type', title: 'Type', Pieces: TypePieces },
  { id: 'colors', title: 'Colours', Pieces: ColorPieces },
  { id: 'brand', title: 'Brand', Pieces: BrandPieces },
  { id: 'charts', title: 'Charts', Pieces: ChartPieces },
  { id: 'buttons', title: 'Buttons', Pieces: ButtonPieces },
  { id: 'glass', title: 'Glass', Pieces: GlassPieces },
  { id: 'choices', title: 'Switches and segments', Pieces: ChoicePieces },
  { id: 'inputs', title: 'Amounts, fields and badges', Pieces: InputPieces },
  { id: 'tokens', title: 'Tokens and badges', Pieces: TokenPieces },
  { id: 'cards', title: 'Cards', Pieces: CardPieces },
  { id: 'rows', title: 'Sections and rows', Pieces: RowPieces },
  { id: 'slides', title: 'Slides that confirm', Pieces: SlidePieces },
  { id: 'keyboard', title: 'Number keyboard', Pieces: KeyboardPieces },
  { id: 'notices', title: 'Notices', Pieces: NoticePieces },
  { id: 'sheets', title: 'Headers, tabs and menus', Pieces: SheetPieces },
  { id: 'prices', title: 'Prices and venues', Pieces: PricePieces },
  { id: 'motion', title: 'Motion and loading', Pieces: MotionPieces },
];
