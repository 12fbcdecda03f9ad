/**
 * The colour of links in a text: the brand's green, mixed with the text colour to be readable in light and dark mode.
 */
export const linkColor = 'color-mix(in srgb, var(--brand550) 65%, var(--textColorDefault))';
