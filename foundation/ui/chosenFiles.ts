// Files that the user chooses, drops or pastes. They are copied into memory at once: by the time it is sent, a file that lies in
// a cloud looks changed, and browsers refuse to send it.
import { translate } from '~/foundation/shell/language';
import { rasterizeIfSvg } from './pictures/safePicture';
import { toasts } from './toasts/toasts';

/** Nobody takes a larger one: it needs no copy to be refused. */
const LARGEST_COPIED = 100 * 1024 * 1024;

async function copyFile(file: File): Promise<File> {
  if (file.size > LARGEST_COPIED) return file;
  const { name, type, lastModified } = file;
  try {
    return new File([await file.arrayBuffer()], name, { type, lastModified });
  } catch {
    // What can't be read fails when it is sent, and there the user is told.
    return file;
  }
}

async function takeFile(file: File): Promise<File[]> {
  try {
    return [await rasterizeIfSvg(await copyFile(file))];
  } catch {
    toasts.errorToast(translate('common:error_upload_files'));
    return [];
  }
}

/** Without drawings that can't be drawn: the user is told of them. */
export const copyFilesToMemory = async (files: readonly File[]): Promise<File[]> =>
  (await Promise.all(files.map(takeFile))).flat();

export function takeChosenFiles(input: HTMLInputElement): Promise<File[]> {
  const files = copyFilesToMemory([...(input.files ?? [])]);
  // The same file can then be chosen again.
  input.value = '';
  return files;
}
