// A message may turn out to ask for a picture or a video. The tabs that make them are no concern of the conversation:
// whichever is on the page offers itself here.
export type MediaKind = 'image' | 'video';
type MediaTab = (prompt: string) => void;

const tabs = new Map<MediaKind, MediaTab>();

/** Returns how the tab withdraws. */
export function offerMediaTab(kind: MediaKind, open: MediaTab): () => void {
  tabs.set(kind, open);
  return () => {
    if (tabs.get(kind) === open) tabs.delete(kind);
  };
}

/** False when no tab makes what was asked for. */
export function handOverToMedia(kind: MediaKind, prompt: string): boolean {
  const open = tabs.get(kind);
  open?.(prompt);
  return open !== undefined;
}
