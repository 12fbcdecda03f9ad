// The documents and pages of the assistant that is being edited. They are read by the service while the user goes on,
// in any order, so each answer finds its own entry in the list as it is then.

import { createStore } from 'zustand/vanilla';
import { kindOfFile } from '~/attachments/attachmentRules';
import { randomUuid } from '~/foundation/format/randomUuid';
import type { TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { findWebPageAddress } from '../sending/linkFinder';
import { readWebPageSource, uploadDocument } from './assistantApi';
import type { AssistantFile } from './types';

const MAX_SOURCES = 20;

export interface Source extends Omit<AssistantFile, 'id'> {
  /** For the list; the service's id comes with its answer. */
  key: string;
  id?: number;
  isLoading: boolean;
}

interface SourceListState {
  sources: readonly Source[];
  /** What the service may delete as soon as the assistant is saved without it. */
  removedIds: readonly number[];
  hasChanged: boolean;
  /** What stands in the field for a page's address, while that is open. */
  typedPage?: string;
}

export type SourceList = ReturnType<typeof createSourceList>;

export function createSourceList(files: readonly AssistantFile[] = []) {
  const toSource = (file: AssistantFile): Source => ({ ...file, key: randomUuid(), isLoading: false });
  const store = createStore<SourceListState>(() => ({
    sources: files.map(toSource),
    removedIds: [],
    hasChanged: false,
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
      change(key, { ...(await uploadDocument(file)), isLoading: false });
    } catch (failure) {
      drop(key);
      if (!isClosed) toastFailure(failure);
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

  /** A page that is listed already is read again. */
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

  const typePage = (typedPage?: string) => store.setState({ typedPage });

  /** Returns whether something was typed. What can't be an address stays in the field, to be mended. */
  function addTypedPage(): boolean {
    const { typedPage = '' } = store.getState();
    if (!typedPage.trim()) return false;
    if (findWebPageAddress(typedPage)) {
      typePage(undefined);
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

  /** For what another window has changed. The user's own changes stay. */
  const renew = (newest: readonly AssistantFile[] = []) =>
    store.setState(({ sources, hasChanged }) => {
      const known = (file: AssistantFile) => sources.find(({ id }) => id === file.id);
      return hasChanged ? {} : { sources: newest.map((file) => known(file) ?? toSource(file)) };
    });

  /** Once its editor is closed, nobody wants to hear of the list any more. */
  const setClosed = (closed: boolean) => {
    isClosed = closed;
  };

  return { store, addFiles, addPage, typePage, addTypedPage, remove, renew, setClosed };
}
