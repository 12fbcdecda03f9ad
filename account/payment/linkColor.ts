/** For links among text: the brand's green, moved towards the text's colour until it reads well in both modes. */
export const linkColor = 'color-mix(in srgb, var(--brand550) 65%, var(--textColorDefault))';
