// The routes that extract text from documents, and that recognise or edit pictures.
import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import { requireSession } from '../account/sessions';
import { addMessage, type StoredChat } from '../chat/chatBook';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { lowestCost } from '../model/modelTables';
import { spendRequests } from '../payment/spending';
import { readForm } from '../request';
import type { ServiceEnv, ServiceState, StoredDocument, StoredPicture } from '../state';
import { changePicture } from './drawnPicture';
import {
  addPictureToGallery,
  chosenAspectRatioOf,
  requireMediaModel,
  simulateWork,
  toPictureResponseBody,
} from './images';
import { findPicture, readSentPicture, storePicture } from './pictures';

const LARGEST_DOCUMENT = 20 * 1024 * 1024;

/** The model that edits a picture in each mode. */
const EDIT_MODES = new Map([
  ['edit_gpt', 'GPT_IMAGE'],
  ['edit_gpt_high', 'GPT_IMAGE_HIGH'],
  ['edit_gpt_1_5', 'GPT_IMAGE_1_5'],
  ['edit_gpt_1_5_high', 'GPT_IMAGE_1_5_HIGH'],
  ['edit_flux_kontext_max', 'FLUX-kontext-max'],
  ['edit_google_nano_banana', 'GOOGLE-nano-banana'],
  ['edit_google_nano_banana_pro', 'GOOGLE-nano-banana-pro'],
  ['edit_qwen_lora', 'QWEN-lora'],
]);

/** Returns the name and text of an uploaded file. Refuses files over 20 MB, and files that aren't plain text. */
export async function readDocument(file: FormDataEntryValue | null): Promise<StoredDocument> {
  if (!(file instanceof File)) throw new ServiceFailure(400, 'bad_request');
  if (file.size > LARGEST_DOCUMENT) throw new ServiceFailure(413, 'file_too_big');
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(await file.arrayBuffer());
    // A PDF can consist of plain characters only, but it isn't readable text.
    if (!text.includes('\0') && !text.startsWith('%PDF-')) return { name: file.name, text };
  } catch {
    // The file is refused below, because it isn't UTF-8 text, but an archive, a PDF or another binary file.
  }
  throw new ServiceFailure(415, 'unreadable_file');
}

/** Stores a document and returns its id. Everybody who has the id can read the document at /api/documents/. */
export function storeDocument(state: ServiceState, document: StoredDocument): string {
  const fileId = randomUUID();
  state.documents.set(fileId, document);
  return fileId;
}

/** Returns the routes that read uploaded documents, and that describe or edit uploaded pictures. */
export function fileRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.post('/file/parse-file-formdata', signedIn, async (c) => {
    const document = await readDocument((await readForm(c)).get('file'));
    return c.json({ text: document.text, fileId: storeDocument(state, document) });
  });

  /** Needs no session, only the id, because a shared chat also shows its documents. */
  routes.get('/documents/:fileId', (c) => {
    const document = state.documents.get(c.req.param('fileId'));
    if (!document) throw new ServiceFailure(404, 'not_found');
    return c.body(document.text, 200, {
      'Content-Type': 'text/plain; charset=utf-8',
      'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(document.name)}`,
      'X-Content-Type-Options': 'nosniff',
    });
  });

  function findByAddress(address: string): StoredPicture {
    const picture = findPicture(state, address);
    if (!picture) throw new ServiceFailure(404, 'not_a_picture');
    return picture;
  }

  async function picturesOf(form: FormData): Promise<[StoredPicture, ...StoredPicture[]]> {
    const addresses = form.getAll('imageUrls').map((address) => findByAddress(String(address)));
    const files = [...form.getAll('image'), ...form.getAll('images')];
    const [first, ...others] = [
      ...addresses,
      ...(await Promise.all(files.map((file) => readSentPicture(state, file)))),
    ];
    if (!first) throw new ServiceFailure(400, 'not_a_picture');
    return [first, ...others];
  }

  function describe(pictures: StoredPicture[], language: string): string {
    const facts = pictures.map(({ type, bytes }) => {
      const kind = type.replace(/^image\/|\+xml$/g, '').toUpperCase();
      const size = Math.ceil(bytes.length / 1024);
      return language === 'ru' ? `картинка ${kind}, ${size} КБ` : `a ${kind} picture, ${size} KB`;
    });
    return `${language === 'ru' ? 'На фото' : 'The photo'}: ${facts.join('; ')}.`;
  }

  /** Adds the sent photos and the answer to the chat, so that both are still there when the chat is loaded again. */
  function keepInChat(chat: StoredChat, pictures: StoredPicture[], caption: string, answer: string): void {
    const files = pictures.map((picture, index) => ({
      type: 'IMAGE' as const,
      name: `photo-${index + 1}.${picture.type.replace(/^image\/|\+xml$/g, '')}`,
      uploadUrl: storePicture(state, picture),
    }));
    addMessage(chat, { type: 'user', text: caption, files });
    addMessage(chat, { type: 'assistant', text: answer });
  }

  routes.post('/file/recognize', signedIn, async (c) => {
    const form = await readForm(c);
    const mode = String(form.get('mode'));
    const pictures = await picturesOf(form);
    if (mode === 'no_text') {
      const chat = c.var.account.chatBook.chats.get(Number(form.get('chatContextId')));
      const text = describe(pictures, languageOf(c));
      spendRequests(state, c.var.account, pictures.length);
      if (chat) keepInChat(chat, pictures, String(form.get('caption') ?? ''), text);
      return c.json({ text });
    }
    const facts = requireMediaModel(state, c.var.account, EDIT_MODES.get(mode) ?? '');
    spendRequests(state, c.var.account, lowestCost(facts), 'photo');
    const aspectRatio = chosenAspectRatioOf(c.var.account);
    await simulateWork(state, facts);
    const prompt = String(form.get('caption') ?? '');
    const picture = changePicture(pictures[0], prompt, aspectRatio);
    const media = addPictureToGallery(state, c.var.account, {
      picture,
      prompt,
      facts,
      aspectRatio,
      originals: pictures,
    });
    return c.json(toPictureResponseBody(media));
  });

  return routes;
}
