// The aspect ratio in which the studio orders pictures.
import { type AspectRatio, aspectRatioOptions } from '~/settings/aspectRatios';
import { saveSetting, useSetting } from '~/settings/userSettings';
import type { ImageAspectRatio } from '../pictureRequests';
import { draftOptionsStore, readDraftAspectRatio } from './studioDraft';

/** Returns the aspect ratio of the studio's next pictures, with its icon. */
export function useAspectRatioOption(): (typeof aspectRatioOptions)[number] {
  const setting = useSetting('imageAspectRatio');
  const shape = draftOptionsStore((draft) => draft.shape) ?? setting;
  return aspectRatioOptions.find(({ value }) => value === shape) ?? aspectRatioOptions[0];
}

const requestsBeingSent = new Set<{ shape: ImageAspectRatio; end: Promise<unknown> }>();

/**
 * Saves the aspect ratio in the user's settings, then runs `send`, because the service takes the ratio of an order from
 * the settings. If saving fails, sends nothing and resolves with false. Without a ratio, only runs `send`.
 */
export async function withSavedAspectRatio(
  shape: ImageAspectRatio | undefined,
  send: () => Promise<void>,
): Promise<boolean> {
  if (shape === undefined) {
    await send();
    return true;
  }
  // The service uses the ratio that the settings have when an order arrives. So this ratio is saved only after all
  // orders with another ratio are sent.
  for (;;) {
    const other = [...requestsBeingSent].find((request) => request.shape !== shape);
    if (!other) break;
    await other.end;
  }
  const request = { shape, end: saveAndSend(shape, send) };
  requestsBeingSent.add(request);
  return request.end.finally(() => requestsBeingSent.delete(request));
}

async function saveAndSend(shape: ImageAspectRatio, send: () => Promise<void>): Promise<boolean> {
  // A draft without its own aspect ratio uses the setting, which is about to change. So the draft first gets the
  // present ratio as its own.
  if (readDraftAspectRatio() !== shape) draftOptionsStore.setState({ shape: readDraftAspectRatio() });
  const isSaved = await saveSetting('imageAspectRatio', shape, { isSentAnyway: true });
  // The draft keeps a ratio that couldn't be saved, so that the next order saves it again.
  if (!isSaved) return false;
  if (draftOptionsStore.getState().shape === shape) draftOptionsStore.setState({ shape: undefined });
  await send();
  return true;
}

/** Uses this aspect ratio for the next picture, and saves it in the user's settings. */
export async function chooseAspectRatio(shape: AspectRatio): Promise<void> {
  draftOptionsStore.setState({ shape });
  await withSavedAspectRatio(shape, async () => {});
}
