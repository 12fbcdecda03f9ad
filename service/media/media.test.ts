/*
 * Checks the media routes from outside, by sending requests to one service object that all tests
 * share. Before each test a new user is made, and the `cookie` variable carries that user's
 * session into the helpers. The tests then compare drawings, a film's preview address or status
 * codes.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createService } from '../app';

/**
 * With `control`, `simulateWork` waits 150 ms instead of seconds, which matters for the six
 * pictures of the first test.
 */
const service = createService({ deliverEmail: () => {}, control: true });

const post = (path: string, body: object, headers = {}) =>
  service.request(path, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });

let cookie: string;

beforeEach(async () => {
  const { token } = await (await post('/control/users', { subscription: { type: 'zezir' } })).json();
  cookie = `token=${token}`;
});

/**
 * Doesn't check the status, so a refused request shows up only later, as a missing field.
 */
const ask = async (path: string, body: object) => (await post(`/api${path}`, body, { cookie })).json();

/** Colours have other names in every drawing. */
async function drawingAt(address: string): Promise<string> {
  const drawing = await (await service.request(address, { headers: { cookie } })).text();
  // The outer tags must go, because an enlarged variant is searched for inside the drawing of all
  // four.
  return drawing.replace(/^<svg[^>]*>|<\/svg>$/g, '').replace(/\bg\d+\b/g, 'g');
}

it('enlarges exactly the variant that the user has chosen', async () => {
  const order = { text: 'A calm sea', generationType: 'MIDJOURNEY', version: '7', isImprovedPrompt: false };
  let [four] = await ask('/image/generate', order);
  // Covers a generated grid and the grids of both buttons. If the gallery starts empty, their
  // seeds are "0 ", "V1 2 " and "🔄 4 ", and U2 appends "2" to each.
  for (const next of ['V1', '🔄', undefined]) {
    const chosen = await ask('/image/regenerate', { buttonType: 'U2', buttonMessageId: four.buttonMessageId });
    expect(await drawingAt(four.imageUrl)).toContain(await drawingAt(chosen.imageUrl));
    if (next) four = await ask('/image/regenerate', { buttonType: next, buttonMessageId: four.buttonMessageId });
  }
});

it('repeats a film with the same first picture', async () => {
  const order = { promt: 'Let it move', modelVersion: 'kling-o1/standard', duration: '5', imageUrl: '/api/pictures/1' };
  const { id } = await ask('/video', order);
  const repeated = await ask('/video/regenerate', { id });
  // Polls just once: the second poll would finish the film and replace `previewUrl` with the drawn
  // preview.
  const film = await service.request(`/api/video/${repeated.id}`, { headers: { cookie } });
  expect(await film.json()).toMatchObject({ previewUrl: order.imageUrl });
});

describe('files that users send', () => {
  const send = async (path: string, field: string, file: File, fields = {}) => {
    const form = new FormData();
    form.set(field, file);
    for (const [name, value] of Object.entries(fields)) form.set(name, String(value));
    return (await service.request(path, { method: 'POST', body: form, headers: { cookie } })).status;
  };

  it('accepts its own sample pictures for editing, but no other SVG', async () => {
    const sample = await (await service.request('/api/showcase/images/gpt_image.jpg')).text();
    // `readSentPicture` compares a file with the stored drawings, byte for byte, only if its type
    // is SVG.
    const edit = (drawing: string) =>
      send('/api/file/recognize', 'image', new File([drawing], 'sample.svg', { type: 'image/svg+xml' }), {
        mode: 'edit_google_nano_banana',
        caption: 'Make it winter',
      });
    expect(await edit(sample)).toBe(200);
    expect(await edit('<svg xmlns="http://www.w3.org/2000/svg"><script/></svg>')).toBe(415);
  });

  // Both files are plain ASCII and have no type, so only name or content can tell them apart.
  it.each([
    ['notes.txt', 'A few words', 200],
    ['plain.pdf', '%PDF-1.4\n1 0 obj', 415],
  ])('reads %s only if it is text', async (name, text, status) => {
    expect(await send('/api/file/parse-file-formdata', 'file', new File([text], name))).toBe(status);
  });
});
