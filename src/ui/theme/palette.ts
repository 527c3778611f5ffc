/** The base colours by meaning. Everything else that has a colour takes it from here by role. */
export const SemanticColors = {
  light: {
    accent: { action: '#111111', onAction: '#FFFFFF' },
    state: { selected: '#111111' },
    finance: { up: '#117A37', down: '#C8255C' },
    trade: { buy: '#08744B', sell: '#B42350' },
    prediction: { yes: '#08786B', no: '#C0266D' },
    status: { live: '#B52849', success: '#167A38', warning: '#946200', error: '#C4324F', info: '#3B5CCC' },
    text: { primary: '#111111', secondary: '#626262', tertiary: '#686868', inverse: '#FFFFFF' },
    surface: {
      canvas: '#F2F2F2',
      group: '#FFFFFF',
      interactive: '#EFEFEF',
      raised: '#F5F5F5',
      selected: '#DEDEDE',
    },
    separator: { subtle: 'rgba(0, 0, 0, 0.08)', strong: 'rgba(0, 0, 0, 0.24)' },
  },
  dark: {
    accent: { action: '#FAFAFA', onAction: '#000000' },
    state: { selected: '#FAFAFA' },
    finance: { up: '#46D77C', down: '#FF6B9A' },
    trade: { buy: '#20C997', sell: '#FF5A72' },
    prediction: { yes: '#2DD4BF', no: '#F472B6' },
    status: { live: '#FF7197', success: '#72E297', warning: '#F5C451', error: '#FF7A85', info: '#82A6FF' },
    text: { primary: '#FAFAFA', secondary: '#ADADAD', tertiary: '#969696', inverse: '#000000' },
    surface: {
      canvas: '#141414',
      group: '#1C1C1C',
      interactive: '#262626',
      raised: '#303030',
      selected: '#3A3A3A',
    },
    separator: { subtle: 'rgba(255, 255, 255, 0.08)', strong: 'rgba(255, 255, 255, 0.18)' },
  },
} as const;

export type ThemeMode = keyof typeof SemanticColors;

/** The same groups and keys in both modes, each a colour text. */
export type SemanticPalette = {
  readonly [Group in keyof (typeof SemanticColors)['light']]: {
    readonly [Key in keyof (typeof SemanticColors)['light'][Group]]: string;
  };
};

interface FixedColors {
  transparentBackground: string;
  violet: string;
  orange: string;
  exclusive: string;
}

function flatColors(semantic: SemanticPalette, fixed: FixedColors) {
  const { accent, state, finance, trade, prediction, status, text, surface, separator } = semantic;
  return {
    text: text.primary,
    secondaryText: text.secondary,
    background: surface.canvas,
    darkBlue: surface.group,
    grayBackground: surface.group,
    /** A scrim behind overlays: darkens what is below. */
    transparentBackground: fixed.transparentBackground,
    black: '#000000',
    whiteText: '#FFFFFF',
    primary: accent.action,
    brandLime: '#A6FF2A',
    blue: status.info,
    border: separator.subtle,
    remove: trade.sell,
    container: surface.group,
    surface1: surface.group,
    surface2: surface.interactive,
    surface3: surface.selected,
    tint: surface.selected,
    icon: text.secondary,
    tabIconDefault: text.secondary,
    tabIconSelected: state.selected,
    up: finance.up,
    buy: trade.buy,
    warning: status.warning,
    down: finance.down,
    gradient1: surface.canvas,
    gradient2: surface.canvas,
    gradient3: surface.canvas,
    predictionYes: prediction.yes,
    predictionNo: prediction.no,
    violet: fixed.violet,
    orange: fixed.orange,
    exclusive: fixed.exclusive,
  };
}

/** The flat colour names that most stylesheets use. */
export const Colors = {
  light: flatColors(SemanticColors.light, {
    transparentBackground: 'rgba(0,0,0,0.35)',
    violet: '#6852B5',
    orange: '#A84B00',
    exclusive: '#946200',
  }),
  dark: flatColors(SemanticColors.dark, {
    transparentBackground: 'rgba(0,0,0,0.5)',
    violet: '#B5A7FF',
    orange: '#FB923C',
    exclusive: '#F3BA2F',
  }),
} as const;
