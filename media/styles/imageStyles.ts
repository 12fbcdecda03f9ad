// Ready-made styles for a picture: each is an instruction for the image model.

import { appConfig } from '~/foundation/config/appConfig';
import type { TextKey } from '~/foundation/format/translate';

/** A ready-made style for a picture: its name, and the prompt for the image model. */
export interface ImageStyle {
  /** The name is the same in every language. */
  name: string;
  /**
   * Also serves to recognize the style: `applyStyle` compares it with the end of the user's text.
   * It must not be empty, because every text ends with an empty string, and must not end with a
   * space, because the text is trimmed before the comparison. After a change of wording, a text
   * that contains the old wording is no longer recognized, and the next style is added behind it.
   */
  prompt: string;
}

/**
 * The gallery translates `title` and also uses it as the React key of the section, so two
 * categories can't share one. Within a category, the style's name is the key.
 */
export interface ImageStyleCategory {
  title: TextKey;
  styles: ImageStyle[];
}

/**
 * The styles keep the order in which they are written, since `Object.entries` follows it for
 * ordinary keys. A name that is a whole number, such as "1984", would move to the front. "1940s
 * Comics" isn't one, so it keeps its place.
 */
const category = (title: TextKey, styles: Record<string, string>): ImageStyleCategory => ({
  title,
  styles: Object.entries(styles).map(([name, prompt]) => ({ name, prompt })),
});

/**
 * The order here is the order in the gallery. A style's name also determines the file of its
 * preview, so a new name needs a picture under the matching file name. No prompt should be the
 * ending of another: `applyStyle` takes the first match in this order, so it could cut off the
 * shorter one and leave the rest of the longer one in the text.
 */
export const imageStyleCategories: ImageStyleCategory[] = [
  category('image:animation', {
    'Studio Ghibli': 'Redraw this image as a hand-painted animated film with lush greenery, soft clouds and warm light',
    'Disney animation':
      'Turn this image into a fairy-tale animation with big expressive eyes, clean lines and rich colors',
    Pixar: 'Transform this image into a polished 3D cartoon with rounded shapes, soft shadows and lively faces',
    'Toy Story':
      'Make everyone in this image a plastic toy with visible joints, glossy paint and a playroom around them',
    'Adventure Time': 'Redraw this image with noodle arms, dot eyes, thin outlines and flat candy colors',
    'The Simpsons': 'Redraw this image as a TV cartoon with yellow skin, round bulging eyes and bold flat colors',
    Chibi: 'Turn the characters in this image into tiny chibi figures with large heads, huge eyes and short limbs',
    Cuphead: 'Convert this image into a 1930s rubber-hose cartoon with ink outlines, white gloves and film grain',
  }),
  category('image:games', {
    'Mario Bros': 'Turn this image into a cheerful platform game level with bright blocks, green pipes and round hills',
    'Voxel Art': 'Rebuild this image from small colored cubes, seen at an angle, with soft shadows between them',
    Minecraft: 'Transform this image into a world of large textured blocks with square figures and pixelated surfaces',
    '8-bit Video Game':
      'Convert this image into 8-bit game graphics with large pixels and a palette of very few colors',
    '16-bit Video Game':
      'Render this image as a 16-bit adventure game with fine pixels, dithering and a layered background',
    LEGO: 'Rebuild this image from glossy plastic bricks with visible studs and smiling minifigures',
  }),
  category('image:comics', {
    Peanuts: 'Redraw this image as a gentle newspaper strip with round heads, shaky ink lines and plain backgrounds',
    '1940s Comics': 'Make this image a 1940s comic page with heavy ink shadows, yellowed paper and coarse color dots',
    '1950s Comics': 'Turn this image into a 1950s comic panel with clean contours, primary colors and a caption box',
    Manga: 'Redraw this image as a black and white manga panel with screentone shading and speed lines',
    'Pop Trading Card':
      'Transform this image into a glossy trading card with a bold frame, foil shine and a name plate',
  }),
  category('image:modern', {
    'Lo-fi': 'Restyle this image as a calm lo-fi scene with muted purple tones, lamp light and a light film grain',
    Vaporwave: 'Restyle this image as vaporwave with pink and turquoise gradients, marble statues and a grid floor',
    Synthwave: 'Restyle this image as synthwave with a striped neon sun, a glowing grid and deep violet shadows',
    Cyberpunk: 'Transform this image into a cyberpunk night with neon signs, wet reflections and glowing implants',
    Steampunk: 'Transform this image into steampunk with brass gears, copper pipes, leather and drifting steam',
    'Retro-futurism':
      'Redraw this image as the future imagined in the 1960s, with chrome curves, domes and pastel skies',
    Dreamcore: 'Make this image a hazy dream with soft glow, empty halls, drifting clouds and washed-out colors',
    Stickerbomb: 'Cover this image with overlapping bright stickers that have white borders and cartoon motifs',
  }),
  category('image:classic', {
    'Art Nouveau': 'Redraw this image as Art Nouveau with flowing contours, floral ornaments and a decorative frame',
    'Art Deco': 'Redraw this image as an Art Deco poster with strict geometry, gold lines and deep black areas',
    'Renaissance Painting':
      'Render this image as a Renaissance painting with calm poses, soft shading and a distant landscape',
    Baroque: 'Render this image as a Baroque painting with dramatic light, dark backgrounds and rich fabrics',
    Impressionism: 'Render this image as an Impressionist painting with short brush strokes and flickering daylight',
    'Cézanne-style': 'Render this image with Cézanne-like patches of color, firm simple forms and a warm, tilted view',
    Cubism: 'Turn this image into a Cubist painting with broken planes, several viewpoints at once and earthy tones',
    'Pop Art': 'Turn this image into pop art with loud flat colors, thick outlines and a repeated dot pattern',
    'Gothic Art':
      'Redraw this image as a Gothic altar panel with a gold background, pointed arches and slender figures',
    Surrealism: 'Make this image surreal with melting shapes, impossible scale and a wide, silent desert horizon',
    'Ukiyo-e':
      'Convert this image into a Japanese woodblock print with flat color fields, fine lines and stylized waves',
  }),
  category('image:techniques', {
    'Oil Painting': 'Render this image as an oil painting with thick visible strokes, deep colors and a canvas texture',
    Watercolor: 'Render this image in watercolor with transparent washes, soft edges and paper showing through',
    'Pencil Sketch': 'Convert this image into a pencil sketch with light construction lines and careful hatching',
    'Charcoal Drawing': 'Draw this image in charcoal with smudged shadows, rough strokes and strong black accents',
    'Stained Glass': 'Turn this image into a stained-glass window with glowing colored pieces and dark lead lines',
    Mosaic: 'Rebuild this image as an antique mosaic of small stone tiles with uneven gaps and muted colors',
    Embroidery: 'Turn this image into embroidery with dense satin stitches, shiny threads and a linen background',
    'Chalkboard Art': 'Draw this image with colored chalk on a dark board, with dusty lines and decorative lettering',
    Claymation: 'Make this image a clay animation with soft modelled figures, fingerprints and a miniature set',
    Origami: 'Rebuild this image from folded paper with crisp creases, flat facets and gentle shadows',
    'Patch Embroidery': 'Turn this image into an embroidered patch with a thick stitched border and few solid colors',
    'Patchwork Quilt': 'Turn this image into a patchwork quilt sewn from patterned fabric pieces with visible seams',
  }),
  category('image:design', {
    'Flat Design': 'Redraw this image as a flat illustration with simple shapes, few colors and no shadows',
    'Minimalist Sticker': 'Turn this image into a simple sticker with one bold shape, a white border and a soft shadow',
    'Doodle Art': 'Redraw this image as a playful doodle with thin black lines and tiny patterns that fill every gap',
    Infographic: 'Convert this image into a clear infographic with icons, numbered labels and neat arrows',
    'UI/UX Mockup': 'Turn this image into an app screen with rounded cards, buttons and tidy spacing',
    "Children's Book": "Redraw this image for a children's book with friendly faces, soft pencils and cozy colors",
    'Fantasy Storybook':
      'Redraw this image as an old storybook plate with glowing magic, fine ink lines and an ornate border',
  }),
  category('image:special', {
    'Fashion Illustration':
      'Draw this image as a fashion sketch with long figures, loose marker strokes and fabric details',
    'Tattoo Art': 'Convert this image into a tattoo design with bold outlines, dotted shading and limited colors',
    'Graffiti Street Art': 'Spray this image on a brick wall as graffiti with dripping paint, bright outlines and tags',
    'Psychedelic Art': 'Transform this image with swirling patterns, melting contours and vibrating rainbow colors',
    Noir: 'Make this image a film noir still in black and white with hard shadows, rain and window blinds',
    'Polaroid Photo': 'Turn this image into an instant photo with faded colors, a light leak and a thick white frame',
    'LensPilot Camera': 'Make this image a wide action-camera shot with a curved horizon, vivid colors and motion blur',
  }),
];

/**
 * Adds the prompt of a style to the end of the user's text. If the text ends with another style already, the new one
 * takes its place.
 */
export function applyStyle(text: string, stylePrompt: string): string {
  // Without trimming, a space or line break after the former style would hide it from `endsWith`.
  // Spaces before the text are lost, too.
  const typed = text.trim();
  // Looks through all categories, because the former style may come from another one than the new
  // style. Only the end of the text counts: if the user has typed more words after a style, that
  // style is treated as part of the text and stays. The result is undefined if no style matches.
  const former = imageStyleCategories.flatMap(({ styles }) => styles).find(({ prompt }) => typed.endsWith(prompt));
  // Without a former style, `slice(0, undefined)` keeps the whole text. Otherwise the negative end
  // cuts off exactly the prompt: "a cat, " plus a prompt becomes "a cat, ", then "a cat," and
  // finally "a cat". The spaces must go before the comma, because the pattern matches a comma at
  // the very end. If the comma stayed, each change of style would add another one. A single comma
  // is removed, even if the user has typed it, so "a cat," doesn't get two.
  const words = typed
    .slice(0, former && -former.prompt.length)
    .trimEnd()
    .replace(/,$/, '');
  // `words` is empty if the text was empty or consisted of a style alone. The prompt then stands
  // without a comma before it. Choosing the style that is already at the end cuts it off and adds
  // it again, so "a cat, " plus that prompt stays the same.
  return words ? `${words}, ${stylePrompt}` : stylePrompt;
}

/**
 * Turns a style's name into the name of its preview file. The order of the steps matters: capitals
 * would be dropped if the text weren't in lower case first, and NFD splits "é" into "e" and an
 * accent, so that only the accent is dropped. "Cézanne-style" becomes "cezanne-style", "UI/UX
 * Mockup" becomes "ui-ux-mockup", and "Children's Book" becomes "childrens-book". Names that
 * differ only in dropped characters would share a file, and a style called "Original" would get
 * the address of the unstyled photo.
 */
const fileName = (style: string) =>
  style
    .toLowerCase()
    .normalize('NFD')
    .replace(/[^a-z0-9 /-]/g, '')
    .replace(/[ /]+/g, '-');

/** Returns the address of the style's preview picture. Each preview shows the same photo in its own style. */
export const stylePreviewAddressOf = ({ name }: ImageStyle): string =>
  `${appConfig.SHOWCASE_URL}/styles/${fileName(name)}.jpg`;

/** Returns the address of the photo from which the previews of all styles were made. */
export const unstyledPhotoAddress = (): string => `${appConfig.SHOWCASE_URL}/styles/original.jpg`;
