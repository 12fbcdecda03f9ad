// In which shape the studio orders its pictures.
import { type AspectRatio, aspectOptions } from '~/settings/aspectRatios';
import { saveSetting, useSetting } from '~/settings/userSettings';
import type { Shape } from '../pictureRequests';
import { draftOptions, readShape } from './studioDraft';

export function useAspect(): (typeof aspectOptions)[number] {
  const setting = useSetting('imageAspectRatio');
  const shape = draftOptions((draft) => draft.shape) ?? setting;
  return aspectOptions.find(({ value }) => value === shape) ?? aspectOptions[0];
}

const goingOut = new Set<{ shape: Shape; end: Promise<unknown> }>();

/**
 * The service draws in the shape that the user's settings hold when an order reaches it: that one is saved first, and no
 * other while orders go out. False when it could not be saved; then nothing was sent. Without a shape nothing is saved.
 */
export async function inShape(shape: Shape | undefined, send: () => Promise<void>): Promise<boolean> {
  if (shape === undefined) {
    await send();
    return true;
  }
  for (;;) {
    const other = [...goingOut].find((request) => request.shape !== shape);
    if (!other) break;
    await other.end;
  }
  const request = { shape, end: saveAndSend(shape, send) };
  goingOut.add(request);
  return request.end.finally(() => goingOut.delete(request));
}

async function saveAndSend(shape: Shape, send: () => Promise<void>): Promise<boolean> {
  // The request in the composer keeps its own, whatever is sent besides it.
  if (readShape() !== shape) draftOptions.setState({ shape: readShape() });
  const isSaved = await saveSetting('imageAspectRatio', shape, { isSentAnyway: true });
  // A choice that wasn't saved stays: the next order brings it along.
  if (!isSaved) return false;
  if (draftOptions.getState().shape === shape) draftOptions.setState({ shape: undefined });
  await send();
  return true;
}

export async function chooseAspect(shape: AspectRatio): Promise<void> {
  draftOptions.setState({ shape });
  await inShape(shape, async () => {});
}
