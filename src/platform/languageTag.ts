/**
 * The language, script and country of a tag. Android adds what people have chosen beside their language, such as a unit
 * for temperatures: "pt-BR-u-mu-celsius".
 */
export const getPlainTag = (tag: string): string => tag.replace(/-[a-z0-9]-.*$/i, '');
