// On phones a message is edited in the composer. What had been typed there steps aside meanwhile.
import { readDraft, writeDraft } from '~/messages/composerDraft';

const draftsAside = new Map<string, string>();

export function beginEditInComposer(draftKey: string, text: string): void {
  if (!draftsAside.has(draftKey)) draftsAside.set(draftKey, readDraft(draftKey));
  writeDraft(draftKey, text);
}

export function endEditInComposer(draftKey: string): void {
  const draft = draftsAside.get(draftKey);
  if (draft === undefined) return;
  draftsAside.delete(draftKey);
  writeDraft(draftKey, draft);
}
