// The pictures and films in the gallery of the demo account.
import { drawPicture, drawVariants } from '../media/drawnPicture';
import { findFilm } from '../media/films';
import { addToGallery } from '../media/gallery';
import { addPictureToGallery, GRID_BUTTONS, isGridModel } from '../media/images';
import { storePicture } from '../media/pictures';
import { IMAGE_MODELS } from '../model/modelTables';
import type { Account, ServiceState } from '../state';
import type { StoredMedia } from '../types';

const HOUR_MS = 60 * 60 * 1000;
/**
 * Has seven entries, as `MODELS` does, and both are indexed by the same place. Each model
 * therefore keeps one shape: places 2, 9 and 16 all pair 'MIDJOURNEY-7' with '9:16'. Changing the
 * length of one list breaks this pairing.
 */
const SHAPES = ['16:9', '1:1', '9:16', '1:1', '16:9', '9:16', '1:1'];
const MODELS = ['GPT_IMAGE_1_5', 'FLUX-ultra', 'MIDJOURNEY-7', 'GOOGLE-nano-banana', 'IDEOGRAM', 'GROK', 'RECRAFT-v3'];

/** The prompts of the demo pictures, the newest first. */
const PICTURES = `
A mountain lake at sunrise, mist over the water, pines on the shore
Portrait of a young gardener in a straw-colored sweater, soft morning light
A black cat on a hill under a huge moon
Poster for a bicycle tour: a rising sun and a winding road
A perfume bottle on a white stage, northern lights behind it
City skyline after the rain, neon reflections, deep violet sky
Wild flowers in a blue vase, a bowl of fruit, light from the window
A sailing boat on a calm sea, the last light of the day
A ringed planet above a violet nebula, thousands of stars
Sunbeams in an old forest, fireflies between the trunks
Desert dunes at noon, two lonely cactuses
Portrait of a librarian, muted colors, flat illustration
Retro poster "Summer in the mountains"
A city of the future, glass towers, a full moon
Snowy mountains at dusk, cold blue shadows
An owl waits for the night
Breakfast table with tulips, warm colors
The sea before a storm, low sun between the clouds
Portrait of a jazz singer before a red sun
Space station window: a green planet rises
Autumn forest in the fog
Sand dunes and a pale sun, minimalism
A quiet river valley in spring, watercolor
An advertising shot of a green tea bottle
Old harbor city in the evening, lights in every window
A fox looks at the moon
Poster for a jazz festival, seventies colors
A lighthouse keeper, portrait, wind in the hair
An island on the horizon, pink clouds
A bouquet for a friend, on a wooden table
`
  .trim()
  .split('\n');

/**
 * One film for every ten pictures. With the 30 prompts above, places 5, 15 and 25 select the
 * entries 0, 1 and 2, so a longer list of pictures needs more films.
 */
const FILMS = [
  'The boat slowly sails towards the sun, waves glitter',
  'Snow begins to fall over the mountain lake',
  'Windows light up one after another in the night city',
];

/** Fills the gallery of a demo account with pictures and films. */
export function addDemoGallery(state: ServiceState, account: Account): void {
  // Changes the given entry in place. An age that leaves 1 when divided by 4 also makes it a
  // favorite: the picture at place 1 is 9 hours old and gets the mark, the one at place 0 is 2
  // hours old and does not.
  const dated = (media: StoredMedia, hoursAgo: number) => {
    media.createdAt = new Date(Date.now() - hoursAgo * HOUR_MS).toISOString();
    media.isFavorite = hoursAgo % 4 === 1;
  };
  // Adds the oldest picture first and the newest last. The copy is needed because `reverse` would
  // otherwise turn `PICTURES` itself around.
  [...PICTURES].reverse().forEach((prompt, index) => {
    // Counts from the newest picture: the first one added has place 29 and is dated 205 hours
    // back, the last has place 0 and is dated 2 hours back.
    const place = PICTURES.length - 1 - index;
    const aspectRatio = SHAPES[place % SHAPES.length] ?? '1:1';
    const facts = IMAGE_MODELS.find(({ id }) => id === MODELS[place % MODELS.length]);
    // A model that is missing from `IMAGE_MODELS` costs the demo its pictures, and also the film
    // that would have followed at such a place.
    if (!facts) return;
    const wish = { ratio: aspectRatio, model: facts.id };
    // Only places 2, 5, 8 and so on can show variants, and only if their model is a grid model.
    // The buttons below depend on the same condition, so they appear only with variants.
    const hasVariants = isGridModel(facts.id) && place % 3 === 2;
    const picture = hasVariants ? drawVariants(prompt, wish) : drawPicture(prompt, wish);
    const buttons = hasVariants ? GRID_BUTTONS : undefined;
    dated(addPictureToGallery(state, account, { picture, prompt, facts, aspectRatio, buttons }), place * 7 + 2);
    // The film is dated one hour after the picture at the same place: at place 5, 36 hours back
    // against 37. Adding it here keeps the whole gallery in order of time.
    if (place % 10 === 5) addFilm(FILMS[Math.floor(place / 10)] ?? '', place * 7 + 1);
  });

  // Can be called in the loop above because function declarations are hoisted.
  function addFilm(prompt: string, hoursAgo: number) {
    const { videoUrl, preview, aspectRatio } = findFilm({ prompt, model: 'seedance-v1/lite' });
    // The entry is stored as already completed, and its shape comes from the film that was found,
    // not from `SHAPES`.
    const film = addToGallery(account, {
      mediaType: 'video',
      prompt,
      aspectRatio,
      previewUrl: storePicture(state, preview),
      videoUrl,
      videoGenerationType: 'seedance-v1/lite',
      generationType: 'text-to-video',
      status: 'COMPLETED',
      duration: 5,
    });
    dated(film, hoursAgo);
  }
}
