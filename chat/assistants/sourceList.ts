// The documents and web pages of the assistant that is being edited. The service reads several at once, and its
// responses come in any order. So when a response arrives, its entry is looked up in the current list.

import { createStore } from 'zustand/vanilla';
import { kindOfFile } from '~/attachments/attachmentRules';
import { randomUuid } from '~/foundation/format/randomUuid';
import type { TextKey } from '~/foundation/format/translate';
import { HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { copyFile } from '~/foundation/ui/chosenFiles';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { findWebPageAddress } from '~/messages/answer/linkFinder';
import type { AssistantFile } from '../assistantTypes';
import { readWebPageSource, uploadDocument } from './assistantApi';

const MAX_SOURCES = 20;

/** A document or web page in the assistant editor. The service may still be reading it. */
export interface Source extends Omit<AssistantFile, 'id'> {
  /** Identifies the entry in the list, because the service's id is only known after its response. */
  key: string;
  id?: number;
  isLoading: boolean;
}

/** Some of these fields are stored in session storage while an assistant isn't saved, so they must keep their names. */
export interface SourceListState {
  sources: readonly Source[];
  /** The ids of removed sources. They can be deleted on the service once the assistant has been saved without them. */
  removedIds: readonly number[];
  hasChanged: boolean;
  /** The text in the field for a web address. The text stays while the field is closed. */
  typedPage: string;
  isPageFieldOpen: boolean;
}

/** The documents and web pages in an open assistant editor, with the functions that change them. */
export type SourceList = ReturnType<typeof createSourceList>;

/**
 * Creates the list of documents and web pages for an assistant editor that opens. `unsaved` contains the changes that a
 * reload has interrupted.
 */
export function createSourceList(files?: readonly AssistantFile[] | null, unsaved: Partial<SourceListState> = {}) {
  const toSource = (file: AssistantFile): Source => ({ ...file, key: randomUuid(), isLoading: false });
  const store = createStore<SourceListState>(() => ({
    sources: (files ?? []).map(toSource),
    removedIds: [],
    hasChanged: false,
    typedPage: '',
    isPageFieldOpen: false,
    ...unsaved,
  }));
  let isClosed = false;

  const add = (entries: Source[]) =>
    store.setState(({ sources }) => ({ sources: [...sources, ...entries], hasChanged: true }));
  const drop = (key: string) =>
    store.setState(({ sources }) => ({ sources: sources.filter((source) => source.key !== key) }));
  const change = (key: string, changes: Partial<Source>) =>
    store.setState(({ sources }) => ({
      sources: sources.map((source) => (source.key === key ? { ...source, ...changes } : source)),
    }));

  async function upload(key: string, file: File): Promise<void> {
    try {
      // The device may have to fetch the document from a cloud folder first.
      change(key, { ...(await uploadDocument(await copyFile(file))), isLoading: false });
    } catch (failure) {
      drop(key);
      const isUnreadable = !(failure instanceof HttpError);
      if (!isClosed) toastFailure(failure, isUnreadable ? 'common:error_upload_files' : undefined);
    }
  }

  function addFiles(files: readonly File[]): void {
    const { sources } = store.getState();
    const refuse = (reason: TextKey) => toasts.errorToast(translate(reason));
    if (sources.length + files.length > MAX_SOURCES) {
      refuse('chat:maximum_files_exceeded');
      return;
    }
    const isListed = ({ name, size }: File) =>
      sources.some((source) => source.name === name && source.bytes === String(size));
    const accepted = files.filter((file) => {
      if (kindOfFile(file.name) !== 'document') refuse('chat:invalid_extension');
      else if (isListed(file)) refuse('chat:duplicate_file');
      else return true;
      return false;
    });
    const entries = accepted.map((file) => ({
      file,
      entry: { key: randomUuid(), name: file.name, bytes: String(file.size), isLoading: true },
    }));
    if (entries.length > 0) add(entries.map(({ entry }) => entry));
    for (const { entry, file } of entries) void upload(entry.key, file);
  }

  /** Adds a web page. If the list contains the page already, the service reads it again. */
  async function addPage(text: string): Promise<void> {
    const url = findWebPageAddress(text);
    if (!url) return;
    const known = store.getState().sources.find((source) => source.url === url);
    const key = known?.key ?? randomUuid();
    if (known) change(key, { isLoading: true });
    else add([{ key, url, name: url, isLoading: true }]);
    try {
      change(key, { ...(await readWebPageSource(url)), url, isLoading: false });
      if (!isClosed) toasts.successToast(translate(known ? 'chat:add_link_success_update' : 'chat:add_link_success'));
    } catch (failure) {
      if (known) change(key, { isLoading: false });
      else drop(key);
      if (!isClosed) toastFailure(failure, 'chat:error_parse_link');
    }
  }

  const typePage = (typedPage: string) => store.setState({ typedPage });
  const openPageField = (isPageFieldOpen: boolean) => store.setState({ isPageFieldOpen });

  /**
   * Adds the typed web address, and returns whether anything was typed. An invalid address stays in the field, which
   * opens if necessary, so that the user can correct it.
   */
  function addTypedPage(): boolean {
    const { typedPage } = store.getState();
    if (!typedPage.trim()) return false;
    const isValid = Boolean(findWebPageAddress(typedPage));
    openPageField(!isValid);
    if (isValid) {
      typePage('');
      void addPage(typedPage);
    } else toasts.errorToast(translate('chat:error_parse_link'));
    return true;
  }

  function remove({ key, id }: Source): void {
    drop(key);
    store.setState(({ removedIds }) => ({
      removedIds: id === undefined ? removedIds : [...removedIds, id],
      hasChanged: true,
    }));
  }

  /** Shows the newest sources from the service, unless the user has already changed the list in this editor. */
  const renew = (newest?: readonly AssistantFile[] | null) =>
    store.setState(({ sources, hasChanged }) => {
      const known = (file: AssistantFile) => sources.find(({ id }) => id === file.id);
      return hasChanged ? {} : { sources: (newest ?? []).map((file) => known(file) ?? toSource(file)) };
    });

  /** Returns the user's changes. Leaves out documents and web pages that the service hasn't read yet. */
  const readChanges = (): Partial<SourceListState> => {
    const { sources, removedIds, hasChanged, typedPage } = store.getState();
    const known = sources.filter(({ id }) => id !== undefined).map((source) => ({ ...source, isLoading: false }));
    return { typedPage, ...(hasChanged && { sources: known, removedIds, hasChanged }) };
  };

  /** Called when the editor opens or closes, because a closed editor's list shows no toasts about its sources. */
  const setClosed = (closed: boolean) => {
    isClosed = closed;
  };

  return { store, addFiles, addPage, typePage, openPageField, addTypedPage, remove, renew, readChanges, setClosed };
}
