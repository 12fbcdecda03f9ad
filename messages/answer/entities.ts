// The characters that answers write as HTML entities, such as "&mdash;".
const NAMED = new Map(
  Object.entries({
    nbsp: '\u00a0',
    lt: '<',
    gt: '>',
    amp: '&',
    quot: '"',
    apos: "'",
    ndash: '–',
    mdash: '—',
    hellip: '…',
    bull: '•',
    middot: '·',
    laquo: '«',
    raquo: '»',
    ldquo: '“',
    rdquo: '”',
    bdquo: '„',
    lsquo: '‘',
    rsquo: '’',
    copy: '©',
    reg: '®',
    trade: '™',
    deg: '°',
    sect: '§',
    para: '¶',
    euro: '€',
    pound: '£',
    yen: '¥',
    cent: '¢',
    times: '×',
    divide: '÷',
    plusmn: '±',
    minus: '−',
    ne: '≠',
    le: '≤',
    ge: '≥',
    asymp: '≈',
    infin: '∞',
    frac12: '½',
    frac14: '¼',
    sup2: '²',
    sup3: '³',
    radic: '√',
    sum: '∑',
    larr: '←',
    rarr: '→',
    uarr: '↑',
    darr: '↓',
    harr: '↔',
    alpha: 'α',
    beta: 'β',
    gamma: 'γ',
    delta: 'δ',
    lambda: 'λ',
    mu: 'μ',
    pi: 'π',
    sigma: 'σ',
    omega: 'ω',
  }),
);

/** Returns the character that an HTML entity stands for, or undefined if the entity is unknown or can't be shown. */
export function decodeEntity(entity: string): string | undefined {
  const name = entity.slice(1, -1);
  if (!name.startsWith('#')) return NAMED.get(name);
  const code = /^#x/i.test(name) ? Number.parseInt(name.slice(2), 16) : Number(name.slice(1));
  // Control characters and halves of surrogate pairs can't be shown.
  const isShown = code >= 32 && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff) && (code < 127 || code > 159);
  return isShown ? String.fromCodePoint(code) : undefined;
}

/** Matches an HTML entity that begins at `lastIndex`. */
export const ENTITY = /&(?:#\d{2,6}|#x[\da-f]{2,5}|[a-z]{2,8}\d?);/iy;
const ENTITIES = new RegExp(ENTITY, 'gi');

/** Replaces the HTML entities in a text by their characters. */
export const decodeEntities = (text: string): string =>
  text.replace(ENTITIES, (entity) => decodeEntity(entity) ?? entity);

/**
 * Replaces only the entities without which code can't stand between HTML tags or in a table, such as "&lt;" and "&#124;"
 * for "|". Others belong to the code itself, such as "&nbsp;" in an HTML page.
 */
export const decodeCode = (code: string): string =>
  code.replace(ENTITIES, (entity) => {
    const character = decodeEntity(entity);
    return character && `&<>"'|`.includes(character) ? character : entity;
  });
