// In which shape the studio orders its pictures.
import { type AspectRatio, aspectRatioOptions } from '~/settings/aspectRatios';
import { saveSetting, useSetting } from '~/settings/userSettings';
import type { ImageAspectRatio } from '../pictureRequests';
import { draftOptionsStore, readDraftAspectRatio } from './studioDraft';

export function useAspectRatioOption(): (typeof aspectRatioOptions)[number] {
  const setting = useSetting('imageAspectRatio');
  const shape = draftOptionsStore((draft) => draft.shape) ?? setting;
  return aspectRatioOptions.find(({ value }) => value === shape) ?? aspectRatioOptions[0];
}

const requestsBeingSent = new Set<{ shape: ImageAspectRatio; end: Promise<unknown> }>();

/**
 * The service draws in the shape that the user's settings hold when an order reaches it: that one is saved first, and no
 * other while orders go out. False when it could not be saved; then nothing was sent. Without a shape nothing is saved.
 */
export async function withSavedAspectRatio(
  shape: ImageAspectRatio | undefined,
  send: () => Promise<void>,
): Promise<boolean> {
  if (shape === undefined) {
    await send();
    return true;
  }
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
  // The request in the composer keeps its own, whatever is sent besides it.
  if (readDraftAspectRatio() !== shape) draftOptionsStore.setState({ shape: readDraftAspectRatio() });
  const isSaved = await saveSetting('imageAspectRatio', shape, { isSentAnyway: true });
  // A choice that wasn't saved stays: the next order brings it along.
  if (!isSaved) return false;
  if (draftOptionsStore.getState().shape === shape) draftOptionsStore.setState({ shape: undefined });
  await send();
  return true;
}

export async function chooseAspectRatio(shape: AspectRatio): Promise<void> {
  draftOptionsStore.setState({ shape });
  await withSavedAspectRatio(shape, async () => {});
}
