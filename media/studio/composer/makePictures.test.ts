// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { attachmentStore, setAttachmentsIfNone } from '~/attachments/attachments';
import { findPhotos, type Photo } from '~/attachments/keptFiles';
import {
  errorResponse,
  fakeConnection,
  fakeService,
  fakeServiceClock,
  type SentRequest,
} from '~/foundation/http/testing/fakeService';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { modelsStore } from '~/models/modelsStore';
import { setPictureQuantity } from '~/settings/pictureQuantity';
import { modelLabelOf } from '../../gridEntry';
import { type FilmOrder, filmOrders } from '../../video/filmStore';
import { pictureStore } from '../pictureList';
import { resumeRequest } from '../pictureOrders';
import {
  openOrdersOf,
  ordersInProgressOfThisBrowserTab,
  type PictureRequest,
  pictureRequests,
} from '../pictureRequests';
import { pressButtonOnce, pressPictureButton } from '../pressButton';
import { STUDIO_DRAFT_KEY, studioStore } from '../studioStore';
import { chooseAspectRatio } from './aspectRatioChoice';
import { applyNewDefault, chooseModels, pickCapableModels, selectedModels } from './imageModelSelection';
import { makePictures, makePicturesFromMessage, mergePhotos, repeatRequestIfPossible } from './makePictures';
import { sendDraft } from './sendDraft';
import {
  attachPhotos,
  draftOptionsStore,
  readDraftAspectRatio,
  readDraftPhotos,
  removePhoto,
  returnDraftToStudio,
  setGenerationMode,
} from './studioDraft';

/** All requests except those for the gallery, the user's record and the aspect ratio. */
let sent: (SentRequest & { at: number })[];
/**
 * The order in which requests reached the service, without those for the gallery and the user's
 * record. A saved aspect ratio appears as its value, such as '16:9', and every other request as
 * its method and path.
 */
let calls: string[];
/**
 * What the fake service returns for a recorded request, including one that saves the aspect ratio.
 * Tests replace it, even between two requests, and `beforeEach` sets it back.
 */
let answer: (request: SentRequest) => unknown;
/**
 * Starts at 100 in each test, so the first picture made has the id 101.
 */
let lastId: number;
/** The entries of the gallery. */
let listed: unknown[];

/**
 * The address and the button id share one new number. Callers that write `{ id: lastId + 1,
 * ...made() }` get the same number as `id`, because `lastId + 1` is evaluated before `made` counts
 * up.
 */
const made = () => ({ imageUrl: `/p/${++lastId}`, buttonMessageId: String(lastId), buttons: ['repeat'] });
/** The fields of the first request. Files are replaced by their names. */
const form = () =>
  [...(sent[0]?.form ?? [])].map(([name, value]) => [name, value instanceof File ? value.name : value]);

const DAY_MS = 24 * 3600 * 1000;
/** Each test runs on a day of its own, because the gallery's latest response is remembered from test to test. */
let now = Date.now();

beforeEach(() => {
  // `now` is declared outside the hook and grows by a day per test, so no test starts at the time
  // of an earlier one.
  now += DAY_MS;
  vi.useFakeTimers({ now });
  sent = [];
  calls = [];
  lastId = 100;
  listed = [];
  // A picture from text comes back as a list with an id. The other requests get a single object,
  // whose id is only in `buttonMessageId`.
  answer = ({ call }) => (call === 'POST /image/generate' ? [{ id: lastId + 1, ...made() }] : made());
  fakeService((request) => {
    // Fails as `fetch` does without a network, and before anything is recorded, so an attempt made
    // offline appears in neither `sent` nor `calls`.
    if (!navigator.onLine) throw new TypeError('Failed to fetch');
    if (request.call === 'POST /gallery') return { media: listed, hasMore: false };
    if (request.call === 'GET /user') return {};
    const { settings } = request.body as { settings?: { imageAspectRatio: string } };
    // Saving the aspect ratio counts in `calls` but not in `sent`. So `sent[0]` is the first real
    // order, even though the ratio is saved before it.
    if (!settings) sent.push({ ...request, at: Date.now() });
    calls.push(settings?.imageAspectRatio ?? request.call);
    return answer(request);
  });
  // jsdom has no object URLs. The random part gives each photo its own URL, so a test can tell
  // which photo was released.
  URL.createObjectURL = () => `blob:${Math.random()}`;
  URL.revokeObjectURL = () => {};
  localStorage.clear();
  userStore.setState({
    user: { id: 1, currentChatImageModelWeb: 'FLUX-schnell', currentChatImageEditModel: 'FLUX-kontext-max' } as never,
  });
  // `true` replaces the whole state instead of merging into it, so fields that an earlier test has
  // added disappear, too.
  pictureStore.setState(pictureStore.getInitialState(), true);
  draftOptionsStore.setState(draftOptionsStore.getInitialState(), true);
  attachmentStore.setState({}, true);
  writeDraft(STUDIO_DRAFT_KEY, '');
  // The chosen models live in a store that reads local storage only once, when its module loads.
  // Clearing local storage therefore doesn't reset them. An empty list brings back the user's
  // default model.
  chooseModels('creation', []);
  chooseModels('edit', []);
  toastStore.setState({ shown: [] });
  studioStore.setState({ isOpen: true });
  pictureRequests.store.setState({ orders: [] });
});

afterEach(() => vi.useRealTimers());

/**
 * Fills the composer but sends nothing. The quantity is set on each call, so a test that doesn't
 * name one orders a single picture. Each file contains its own name.
 */
const wish = (text: string, photos: string[] = [], quantity = 1) => {
  writeDraft(STUDIO_DRAFT_KEY, text);
  attachPhotos(photos.map((name) => new File([name], name, { type: 'image/png' })));
  setPictureQuantity(quantity);
};
/**
 * Moves the fake clock and lets the promises between timers run. Without it, nothing that waits
 * for a timer goes on.
 */
const pass = (time = 10_000) => vi.advanceTimersByTimeAsync(time);
const cards = () => openOrdersOf(pictureRequests.store.getState().orders).map(({ title }) => title);
const pictures = () => pictureStore.getState().items.map(({ id }) => id);
const toasted = () => toastStore.getState().shown.map(({ title }) => title);

// Covers the pace of the orders, too: each one starts 850 ms after the one before, whether or not
// that one succeeds.
test('three pictures have cards at once and are sent one after another, and one failure stops no other', async () => {
  wish('a fox', [], 3);
  answer = ({ call }) => {
    if (call !== 'POST /image/generate') return {};
    // A request is recorded before it is answered, so a length of 2 means that this is the second
    // order. It takes no id, so the pictures are 101 and 102, with the newest first.
    return sent.length === 2 ? [{ error: { message: 'Not this' } }] : [{ id: lastId + 1, ...made() }];
  };
  const start = Date.now();
  expect(makePictures()).toBe(true);
  // Checked before any time passes: the cards mustn't wait for the service.
  expect(cards()).toEqual(['Flux Schnell', 'Flux Schnell', 'Flux Schnell']);
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('');
  await pass();

  expect(sent.map(({ at }) => at - start)).toEqual([0, 850, 1700]);
  // The model 'FLUX-schnell' is split into a type and a version for the service.
  expect(sent[0]?.body).toEqual({
    text: 'a fox',
    from: 1,
    generationType: 'FLUX',
    version: 'schnell',
    isImprovedPrompt: false,
    isInternational: false,
  });
  expect(cards()).toEqual([]);
  expect(pictures()).toEqual([102, 101]);
  expect(toasted()).toEqual(['Not this']);
  // Two of the three pictures were made, so the text of the refused one doesn't return to the
  // composer.
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('');
});

test('more than four pictures at once are refused, and the text stays; only several models can be more', async () => {
  wish('one', [], 2);
  makePictures();
  wish('two', [], 3);
  // Two pictures are still being made, and three more would be five, which is over the limit of
  // four.
  expect(makePictures()).toBe(false);
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('two');

  chooseModels('creation', ['GROK', 'IDEOGRAM', 'DALLE-3', 'FLUX-pro', 'GPT_IMAGE']);
  // Five models are refused only while the two earlier pictures are in progress. Once those are
  // done, the same five are accepted, although they exceed four.
  expect(makePictures()).toBe(false);
  await pass();
  expect(makePictures()).toBe(true);
  await pass();
  // The first two requests belong to 'one'. The quantity is still 3 here, but each chosen model
  // makes just one picture, so exactly five requests follow.
  expect(sent.slice(2).map(({ body }) => [body.generationType, body.version])).toEqual([
    ['GROK', undefined],
    ['IDEOGRAM', undefined],
    ['DALLE', '3'],
    ['FLUX', 'pro'],
    ['GPT_IMAGE', undefined],
  ]);
});

const attached = () => readDraftPhotos().map(({ name }) => name);
const composer = () => ({
  text: readDraft(STUDIO_DRAFT_KEY),
  photos: attached(),
  mode: draftOptionsStore.getState().mode,
});

test('orders that weren’t sent before the connection was lost return to the user at once', async () => {
  wish('a fox', [], 3);
  answer = ({ call }) => {
    if (call !== 'POST /image/generate') return {};
    // The connection breaks while the service answers the first order. That picture still arrives,
    // but the other two orders can't leave the device.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    onTestFinished(() => void vi.restoreAllMocks());
    return [{ id: lastId + 1, ...made() }];
  };
  makePictures();
  await pass();
  expect(sent).toHaveLength(1);
  expect(cards()).toEqual([]);
  expect(pictures()).toEqual([101]);
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('a fox');
});

test.each([
  ['a minute', 60_000, 2],
  ['a day', 24 * 3_600_000, 0],
])('when the page is closed before all orders are sent, %s later %s more are sent', async (_, age, count) => {
  wish('a fox', [], 3);
  makePictures();
  await pass(100);
  // After 100 ms only the first of three orders has been sent, because the second follows at 850
  // ms. This copy is what a page closed at that moment leaves behind: two orders that are still to
  // be sent.
  const [left] = pictureRequests.read() as [PictureRequest];
  await pass();
  sent = [];
  writeDraft(STUDIO_DRAFT_KEY, '');
  // Moving `orderedAt` back stands for the time that the page was closed. After a minute the two
  // remaining orders are sent. After a day none is, and the text returns to the composer instead.
  void resumeRequest({ ...left, orderedAt: Date.now() - age });
  await pass();
  expect(sent).toHaveLength(count);
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe(count > 0 ? '' : 'a fox');
});

test.each([
  ['a refusal', () => errorResponse(403, { message: 'No requests left' })],
  ['a response with neither a picture nor an id', () => ({ text: 'I see no face' })],
])('after %s, the request returns complete, and never mixes with the next one', async (_, refuse) => {
  answer = refuse;
  setGenerationMode('style');
  wish('sunglasses', ['me.png']);
  makePictures();
  // Sending empties the text, the photos and the mode at once. The refusal brings back all three
  // together.
  expect(composer()).toEqual({ text: '', photos: [], mode: null });
  await pass();
  expect(composer()).toEqual({ text: 'sunglasses', photos: ['me.png'], mode: 'style' });

  makePictures();
  // The user writes this while the second attempt is under way. As the composer is in use when the
  // refusal arrives, the refused request stays in the list of requests and doesn't overwrite the
  // new text.
  wish('another wish', ['dog.png']);
  await pass();
  expect(composer()).toEqual({ text: 'another wish', photos: ['dog.png'], mode: null });
  const [refused] = pictureRequests.store.getState().orders;
  answer = made;
  sent = [];
  // The repeated order takes its text and photos from the stored request, so what is in the
  // composer now is neither sent nor lost.
  if (refused) repeatRequestIfPossible(refused);
  await pass();
  expect(form()).toContainEqual(['images', 'me.png']);
  expect(form()).toContainEqual(['caption', 'sunglasses']);
  expect(composer().text).toBe('another wish');
  expect(pictureRequests.store.getState().orders).toEqual([]);
});

test.each([
  ['nothing', false, () => {}],
  ['the composer', true, (photo: Photo) => setAttachmentsIfNone(STUDIO_DRAFT_KEY, { pictures: [photo] })],
  [
    'another order',
    true,
    ({ id }: Photo) => pictureRequests.save({ id: 'other', orders: [], draft: { photoIds: [id] } as never }),
  ],
  [
    'a finished film',
    true,
    ({ id }: Photo) => filmOrders.showWithoutStoring({ id: 'film', photos: [id], film: {} } as unknown as FilmOrder),
  ],
])('when an order has ended, a photo that %s uses is still in memory: %s', async (_, isKept, use) => {
  const release = vi.spyOn(URL, 'revokeObjectURL');
  wish('sunglasses', ['me.png']);
  const [photo] = readDraftPhotos() as [Photo];
  makePictures();
  // The photo gets its other user only after sending, because sending has just emptied the
  // composer. When the order ends, this user alone decides whether the photo stays.
  use(photo);
  await pass();
  expect(pictures()).toHaveLength(1);
  expect(await findPhotos([photo.id])).toEqual(isKept ? [photo] : undefined);
  // A photo that nothing uses is released exactly once, by its own URL. One that is in use must
  // keep its URL, or its image could no longer be loaded from it.
  expect(release.mock.calls).toEqual(isKept ? [] : [[photo.url]]);
});

const goOffline = () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  onTestFinished(() => void vi.restoreAllMocks());
};

/**
 * Its prompt equals the text that the test below orders, so the picture can be recognized as the
 * late one.
 */
const LATE_PICTURE = { id: 900, imageUrl: '/p/900', prompt: 'a kite' };

test.each([
  {
    what: 'has been made since',
    happen: () => (listed = [LATE_PICTURE]),
    newOrders: 0,
    shown: ['late picture'],
    isStillLate: false,
  },
  {
    what: 'was accepted without its address',
    // Here the service names the picture's id but gives no address, so the order knows its picture
    // and still has to wait for it.
    firstAnswer: () => [{ id: LATE_PICTURE.id }],
    happen: () => (listed = [LATE_PICTURE]),
    newOrders: 0,
    shown: ['late picture'],
    isStillLate: false,
  },
  {
    what: 'still isn’t finished',
    happen: () => {},
    newOrders: 1,
    shown: ['new picture'],
    isStillLate: false,
  },
  {
    what: 'can’t be searched for because the device is offline',
    happen: goOffline,
    newOrders: 0,
    shown: [],
    isStillLate: true,
  },
  {
    what: 'can’t be ordered because the service saves no aspect ratio',
    // Saving the ratio fails as well, and without a saved ratio `withSavedAspectRatio` never runs
    // `send`. So no new order goes out, and the late one remains.
    happen: () => (answer = () => errorResponse(500, { message: 'Not saved' })),
    newOrders: 0,
    shown: [],
    isStillLate: true,
  },
  {
    what: 'makes the service refuse the next order',
    // Only the order itself has a text. The aspect ratio is saved as usual, so one new order does
    // reach the service and is refused there.
    happen: () => (answer = ({ body }) => (body.text ? errorResponse(429, { message: 'Wait' }) : {})),
    newOrders: 1,
    shown: [],
    isStillLate: true,
  },
])('a late picture that $what is ordered $newOrders more times when the user repeats it', async (repeated) => {
  const usual = answer;
  const { firstAnswer = () => errorResponse(502) } = repeated;
  // By default the response is a 502, which leaves open whether the service is making the picture.
  // That is why the order waits instead of failing at once.
  answer = ({ call }) => (call === 'POST /image/generate' ? firstAnswer() : {});
  wish('a kite');
  makePictures();
  // The picture should take twelve seconds. It counts as late a minute after that, so after 72 seconds.
  await pass(70_000);
  expect(ordersInProgressOfThisBrowserTab()).toHaveLength(1);
  await pass(5000);
  expect(ordersInProgressOfThisBrowserTab()).toEqual([]);
  // The text doesn't return and no error is shown, because the picture may still come.
  expect(composer().text).toBe('');
  expect(toasted()).toEqual([]);

  // The usual answer must be back before `happen` runs, because some cases replace it again.
  answer = usual;
  repeated.happen();
  sent = [];
  const [late] = pictureRequests.store.getState().orders;
  if (late) repeatRequestIfPossible(late);
  // The second press comes while the first is still being handled, and must not order another
  // picture.
  if (late) repeatRequestIfPossible(late);
  await pass(150_000);
  expect(sent.filter(({ call }) => call === 'POST /image/generate')).toHaveLength(repeated.newOrders);
  expect(pictures().map((id) => (id === LATE_PICTURE.id ? 'late picture' : 'new picture'))).toEqual(repeated.shown);
  const open = pictureRequests.store.getState().orders.flatMap(({ orders }) => orders);
  // If the repetition brought no picture, the late order is still there, so the user can try once
  // more.
  expect(open.map(({ isLate }) => isLate)).toEqual(repeated.isStillLate ? [true] : []);
  expect(composer().text).toBe('');
});

describe('an order with an unknown text that has never reached the service', () => {
  const HOUR_MS = 3_600_000;
  // Sends a wish whose response is lost, with the improvement of texts turned on. The pictures
  // that `list` adds have no prompt, so an order can't recognize its own by the text.
  const loseWish = async (text: string) => {
    answer = ({ call }) => (call === 'POST /image/generate' ? errorResponse(502) : {});
    localStorage.setItem('is_improved', 'true');
    wish(text);
    makePictures();
    await pass(1000);
  };
  // Puts a picture at the top of the gallery, created now by the service's clock, which can differ
  // from the device's by `aheadMs`.
  const list = (id: number) =>
    listed.unshift({
      id,
      imageUrl: `/p/${id}`,
      createdAt: new Date(Date.now() + fakeServiceClock.aheadMs).toISOString(),
    });
  const waiting = () => pictureRequests.store.getState().orders.map(({ draft }) => draft?.text);

  test('leaves a picture to a later order whose response was lost, too', async () => {
    await loseWish('a fox');
    await pass(80_000);
    await loseWish('an owl');
    // With the second inside `loseWish`, 12.1 seconds have passed since the owl was ordered when
    // the picture is listed. The fox was ordered 81 seconds before the owl, so the picture fits
    // the owl better.
    for (let looks = 0; looks < 3; looks += 1) await pass(3700);
    list(900);
    await pass(20_000);
    expect(pictures()).toEqual([900]);
    expect(waiting()).toEqual(['a fox']);
  });

  test.each([
    ['is right', 0],
    ['is far behind', 5 * HOUR_MS],
    ['is far ahead', -5 * HOUR_MS],
  ])(
    'takes no picture that another device ordered hours later, but a late one, when the device’s clock %s',
    async (_, aheadMs) => {
      // A positive number puts the service's clock ahead, so the device's clock is behind: 5 hours
      // here is the case 'is far behind'.
      fakeServiceClock.aheadMs = aheadMs;
      onTestFinished(() => {
        // `beforeEach` doesn't reset this clock, so the test has to.
        fakeServiceClock.aheadMs = 0;
      });
      await loseWish('a fox');
      await pass(2 * HOUR_MS);
      // This picture comes two hours after the fox was ordered, so it must be from another device,
      // and the fox keeps waiting.
      list(901);
      await pass(200_000);
      expect(waiting()).toEqual(['a fox']);

      await loseWish('an owl');
      await pass(10 * 60_000);
      // Ten minutes is late, but still close enough for the owl. Picture 901 was listed before the
      // owl was ordered, so it isn't taken either.
      list(902);
      await pass(200_000);
      expect([pictures(), waiting()]).toEqual([[902], ['a fox']]);
    },
  );
});

test.each([
  ['name', 'Flux Schnell', 'false'],
  ['id, if the service has improved the text', 'FLUX-schnell', 'true'],
])('of two models’ lost pictures, each order gets its own by the model’s %s', async (_, fastModel, isImproved) => {
  localStorage.setItem('is_improved', isImproved);
  // GPT_IMAGE is ordered first, but the picture of FLUX-schnell is listed first. Handing out
  // pictures in the order of the requests would give 900 to the wrong one.
  chooseModels('creation', ['GPT_IMAGE', 'FLUX-schnell']);
  answer = ({ call }) => (call === 'POST /image/generate' ? errorResponse(502) : {});
  wish('a fox');
  makePictures();
  await pass(3000);
  const list = (id: number) =>
    listed.unshift({ id, imageUrl: `/p/${id}`, prompt: 'a fox', imageGenerationType: fastModel });
  list(900);
  await pass(20_000);
  expect(cards()).toEqual(['GPT Image 1']);
  // Only one order is left, so it gets the next picture, whatever the service calls the model.
  list(901);
  await pass(20_000);
  expect(pictures()).toEqual([901, 900]);
});

test('a user who isn’t in the studio is told which picture was refused', async () => {
  // Outside the studio the user can't see which card has failed, so the message begins with the
  // text of the order.
  studioStore.setState({ isOpen: false });
  answer = ({ call }) => (call === 'POST /image/generate' ? errorResponse(403, { message: 'Not this' }) : {});
  wish('a fox');
  makePictures();
  await pass();
  expect(toasted()).toEqual(['a fox: Not this']);
});

test('no picture is ordered in another aspect ratio than the chosen one', async () => {
  answer = ({ call }) => (call === 'POST /user/update' ? errorResponse(500, { message: 'Not saved' }) : [made()]);
  wish('a tower');
  // Isn't awaited, so the order starts while the ratio is still being saved. Both want 9:16, so
  // neither waits for the other, and the order depends on its own attempt to save, which fails,
  // too.
  void chooseAspectRatio('9:16');
  makePictures();
  await pass();
  expect(sent.map(({ call }) => call)).not.toContain('POST /image/generate');
  expect(composer().text).toBe('a tower');
  // `saveAndSend` returns before it clears the draft's ratio, so the user's choice survives the
  // failure.
  expect(readDraftAspectRatio()).toBe('9:16');
});

test('an order keeps its aspect ratio during the upload, and the next ratio is saved right after that', async () => {
  fakeConnection.uploadMs = 5000;
  onTestFinished(() => {
    fakeConnection.uploadMs = 0;
  });
  // The service answers a minute after the upload has ended. This separates the end of sending
  // from the arrival of the picture.
  answer = ({ call }) =>
    call === 'POST /file/recognize' ? new Promise((resolve) => setTimeout(resolve, 60_000, made())) : {};
  wish('a red hat', ['me.png']);
  makePictures();
  await pass(2000);
  void chooseAspectRatio('1:1');
  await pass(2000);
  // Four seconds have passed and the upload takes five, so 1:1 is still waiting in
  // `withSavedAspectRatio` for the order with 16:9.
  expect(calls).toEqual(['16:9']);
  await pass(3000);
  // After seven seconds the upload is complete and 1:1 is saved, although the picture is still
  // almost a minute away. Only the sending holds back another ratio, not the making of the
  // picture.
  expect(calls).toEqual(['16:9', 'POST /file/recognize', '1:1']);
  await pass(60_000);
});

test('a failed upload doesn’t delay the next aspect ratio', async () => {
  fakeConnection.isCut = true;
  onTestFinished(() => {
    fakeConnection.isCut = false;
  });
  wish('a red hat', ['me.png']);
  makePictures();
  await pass(1000);
  void chooseAspectRatio('1:1');
  await pass(2000);
  // The photo never arrived, so there is no call for it. The failed order must also have left
  // `requestsBeingSent`, or 1:1 would still be waiting.
  expect(calls).toEqual(['16:9', '1:1']);
  await pass(120_000);
});

test('a user who has chosen no aspect ratio gets the one that the studio shows', async () => {
  wish('a tower');
  makePictures();
  await pass();
  // The user record of these tests has no aspect ratio. The ratio is saved all the same, so that
  // the picture has the shape that the composer shows.
  expect(calls).toEqual(['16:9', 'POST /image/generate']);
});

test('an aspect ratio that couldn’t be saved stays chosen, and is saved before the next order', async () => {
  let isDown = true;
  answer = ({ call }) => {
    if (call !== 'POST /user/update') return [made()];
    return isDown ? errorResponse(500, { message: 'Not saved' }) : {};
  };
  void chooseAspectRatio('9:16');
  await pass();
  expect(toasted()).toEqual(['Not saved']);
  // This draft of a refused face swap has no aspect ratio. When the draft returns to the composer, the aspect ratio
  // that the user has chosen there must stay.
  await returnDraftToStudio({ text: '', textLeft: '', photoIds: [], mode: null }, 1);
  expect(readDraftAspectRatio()).toBe('9:16');

  isDown = false;
  calls = [];
  wish('a tower');
  makePictures();
  await pass();
  // Nobody has chosen the ratio again. It was still in the draft, so the order saves it first and
  // is sent only then.
  expect(calls).toEqual(['9:16', 'POST /image/generate']);
});

test('a new default model makes the next picture, even if the user has tried another model before', async () => {
  // The studio couldn't save this default model earlier.
  await applyNewDefault('creation', 'DALLE-3', Promise.resolve(false));
  // This single choice is what the new default replaces. Several chosen models would stay.
  chooseModels('creation', ['GROK']);
  // The failed save has removed DALLE-3 from `unsavedDefaults`. So this change counts as one made
  // elsewhere, and `followDefault` drops GROK.
  userStore.setState(({ user }) => ({ user: { ...user, currentChatImageModelWeb: 'DALLE-3' } as never }));
  wish('a tower');
  makePictures();
  await pass();
  expect(sent[0]?.body).toMatchObject({ generationType: 'DALLE', version: '3' });
});

test.each([
  ['a model that the user chooses after a new default model', 'DALLE-3', 'GROK', 'GROK'],
  ['a default model that the user sets elsewhere meanwhile', 'GROK', undefined, 'GROK'],
])('%s makes the next picture, however late the service saves the one before', async (_, saved, chosen, expected) => {
  const saving = applyNewDefault('creation', 'DALLE-3', Promise.resolve(true));
  // The new default is in use before it is saved, while the user record still names FLUX-schnell.
  expect(selectedModels('creation')).toEqual(['DALLE-3']);
  if (chosen) chooseModels('creation', [chosen]);
  // Waits only in the first case. In the second, the default that was set elsewhere arrives while
  // the studio's own is still being saved.
  if (chosen) await saving;
  // In the first case, DALLE-3 is in `unsavedDefaults`, so `followDefault` recognizes the studio's
  // own change and leaves GROK chosen. In the second, GROK isn't in there, so the single choice of
  // DALLE-3 is cleared and the new default applies.
  userStore.setState(({ user }) => ({ user: { ...user, currentChatImageModelWeb: saved } as never }));
  wish('a tower');
  makePictures();
  await pass();
  expect(sent[0]?.body).toMatchObject({ generationType: expected });
});

test.each([
  ['the models that the service still lists', { actual: [{ model: 'GROK' }], all: [{ model: 'DALLE-3' }] }, ['GROK']],
  ['all chosen models while the lists are empty', { actual: [], all: [] }, ['IDEOGRAM', 'GROK']],
])('pictures are ordered from %s', async (_, image, expected) => {
  onTestFinished(() => modelsStore.setState({ lists: undefined }));
  // IDEOGRAM is in neither list of the first case, so it is left out. DALLE-3 is listed but wasn't
  // chosen, so it isn't used.
  modelsStore.setState({ lists: { image } as never });
  chooseModels('creation', ['IDEOGRAM', 'GROK']);
  wish('a tower');
  makePictures();
  await pass();
  expect(sent.map(({ body }) => body.generationType)).toEqual(expected);
});

test('a face swap can be repeated, and after a lost response its picture is found by the model’s name', async () => {
  const imageGenerationType = 'GPT Image 1.5';
  answer = () => ({ ...made(), imageGenerationType });
  setGenerationMode('faceswap');
  wish('', ['1.png', '2.png']);
  sendDraft();
  await pass();
  const [swapped] = pictureStore.getState().items;
  // The label names what was done with the photos, although the response names a model.
  expect(swapped && modelLabelOf(swapped)).toBe('change_face');

  answer = () => {
    // The picture is in the gallery, yet the request fails: the service has done its work and only
    // the response is lost.
    listed = [{ id: 900, imageUrl: '/p/900', imageGenerationType }];
    throw new TypeError('Failed to fetch');
  };
  if (swapped) void pressPictureButton('repeat', swapped);
  await pass(120_000);
  expect(pictures()).toEqual([900, swapped?.id]);
});

test('the next photo takes the place of a removed one', async () => {
  setGenerationMode('try_on');
  wish('', ['me.png', 'coat.png']);
  removePhoto(0);
  // Sends nothing, because this mode needs two photos and one place is empty. The coat keeps the
  // second place, so the next photo goes into the first.
  sendDraft();
  wish('', ['you.png']);
  sendDraft();
  await pass();
  expect(sent).toHaveLength(1);
  expect(form().flatMap(([name, value]) => (name === 'images' ? value : []))).toEqual(['you.png', 'coat.png']);
});

test('a single photo is edited only if a text says how', async () => {
  wish('', ['me.png']);
  expect(makePictures()).toBe(false);
  expect(sent).toEqual([]);
  writeDraft(STUDIO_DRAFT_KEY, 'a red hat');
  makePictures();
  await pass();
  expect(sent[0]?.call).toBe('POST /file/recognize');
  // The user's default model for edits, FLUX-kontext-max, becomes part of `mode`.
  expect(form()).toEqual([
    ['mode', 'edit_flux_kontext_max'],
    ['chatContextId', '-2'],
    ['lang', 'ru'],
    ['from', '1'],
    ['isInternational', 'false'],
    ['images', 'me.png'],
    ['caption', 'a red hat'],
  ]);
});

test('several photos are merged in their order, by a model that can merge', async () => {
  wish('', ['1.png', '2.png', '3.png', '4.png']);
  makePictures();
  await pass();
  // The default model for edits can't merge, so the first model that can takes over. The first
  // photo comes before the other fields and the rest follow in their order. Without a text, the
  // caption is 'merge_photos'.
  expect(form()).toEqual([
    ['images', '1.png'],
    ['lang', 'ru'],
    ['from', '1'],
    ['type', 'merge_gpt'],
    ['isInternational', 'false'],
    ['images', '2.png'],
    ['images', '3.png'],
    ['images', '4.png'],
    ['caption', 'merge_photos'],
  ]);
});

test('photos of an earlier question, which are on the service already, all become part of the picture', async () => {
  answer = ({ call }) => {
    // Answers the download of an earlier photo with the type that its file ending names.
    // Everything else gets a new picture.
    const [, type] = call.match(/uploads.*\.(\w+)$/) ?? [];
    return type ? new Response('', { headers: { 'Content-Type': `image/${type}` } }) : made();
  };
  // The fake clock must run at the same time. Awaiting the order alone could wait forever for a
  // timer that nobody moves.
  await Promise.all([
    makePicturesFromMessage('both on a sofa', ['/api/uploads/cat.png', '/api/uploads/dog.webp']),
    pass(),
  ]);
  const merged = sent.find(({ call }) => call === 'POST /file/merge')?.form?.getAll('images') as File[] | undefined;
  expect(merged?.map(({ type }) => type)).toEqual(['image/png', 'image/webp']);
});

test.each([
  // The service puts the first picture's face into the second. The composer asks for the new face last.
  ['faceswap', 'faceswap', 'composer', ['2.png', '1.png'], '1'],
  ['faceswap', 'faceswap', 'editor', ['1.png', '2.png'], '4'],
  ['fashion', 'try_on', 'composer', ['1.png', '2.png'], '1'],
] as const)(
  '%s takes exactly two photos in their order and no text, and the mode %s stays (%s)',
  async (type, mode, from, order, platformCode) => {
    // On Android the editor's requests carry another code in `from` than the composer's, which the
    // last column of the table shows.
    const browser = nativeBridge();
    setNativeBridge({ ...browser, platform: 'android' });
    onTestFinished(() => setNativeBridge(browser));
    const send = () => (from === 'composer' ? sendDraft() : mergePhotos(type, 'typed before'));
    setGenerationMode(mode);
    wish('typed before', ['1.png', '2.png', '3.png']);
    // Three photos are one too many, so this sends nothing. After the third is removed, the same
    // call goes through, which makes one request in total.
    send();
    removePhoto(2);
    send();
    await pass();
    expect(sent).toHaveLength(1);
    expect(form().map(([name]) => name)).toEqual(['images', 'lang', 'from', 'type', 'isInternational', 'images']);
    expect(form().flatMap(([name, value]) => (name === 'images' ? value : []))).toEqual(order);
    expect(sent[0]?.form?.get('from')).toBe(platformCode);
    expect(composer()).toMatchObject({ mode, photos: [] });
    // The text isn't part of this request, so it stays in the composer for the user instead of
    // being cleared with the photos.
    expect(readDraft(STUDIO_DRAFT_KEY)).toBe('typed before');
  },
);

test('a picture without a usable id in its response is loaded with the gallery', async () => {
  listed = [{ id: 7, imageUrl: '/p/7' }];
  // This id isn't a number, so the picture can't enter the list from the response. Picture 7 can
  // come only from the gallery.
  answer = () => ({ ...made(), buttonMessageId: 'c0ffee' });
  await Promise.all([pressPictureButton('🔄', { buttonId: 12 }), pass()]);
  expect(sent[0]?.body).toMatchObject({ buttonType: '🔄', buttonMessageId: 12, from: 1 });
  expect(pictures()).toEqual([7]);
});

test('a link that is opened again while its picture is being made orders no second picture', async () => {
  // Both calls start before the first has an answer, so the second must notice the order in
  // progress.
  await Promise.all([pressButtonOnce('repeat', '12'), pressButtonOnce('repeat', '12'), pass()]);
  expect(sent).toHaveLength(1);
});

test('a refused request from a chat keeps its text', async () => {
  answer = () => errorResponse(403, { message: 'No' });
  await Promise.all([makePicturesFromMessage('draw a fox', []), pass()]);
  // This text came from a message and was never in the composer. After the refusal it is put
  // there, so that the user can change it and try again.
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('draw a fox');
  expect(toasted()).toEqual(['No']);
});

// Chosen models that can't do the job are dropped first, as GROK is for an edit. A merge keeps
// just the first that remains. If none remains, the default model follows if it is capable, as
// QWEN-lora is, and otherwise the first capable one: GROK can't merge, so GPT_IMAGE does.
test.each([
  ['edit', ['GROK', 'FLUX-kontext-max'], null, ['FLUX-kontext-max']],
  ['merge', ['GPT_IMAGE_1_5', 'FLUX-kontext-max', 'QWEN-lora'], null, ['GPT_IMAGE_1_5']],
  ['merge', ['FLUX-kontext-max'], 'QWEN-lora', ['QWEN-lora']],
  ['merge', [], 'GROK', ['GPT_IMAGE']],
  ['edit', [], '', ['GPT_IMAGE_1_5']],
  ['creation', [], null, ['GPT_IMAGE_1_5']],
] as const)('%s with %j chosen and %s by default runs on %j', (kind, chosen, defaultModel, models) => {
  expect(pickCapableModels(kind, chosen, defaultModel)).toEqual(models);
});
