// Takes files that the user chooses, drops or pastes, and copies them into memory at once. Otherwise a file in a cloud
// folder could look changed by the time the request is sent, and browsers refuse to send changed files.
import { translate } from '~/foundation/shell/language';
import { rasterizeIfSvg } from './pictures/safePicture';
import { toasts } from './toasts/toasts';

/** In bytes. Larger files aren't copied, because every feature rejects them. */
const LARGEST_COPIED = 100 * 1024 * 1024;

/** Returns a copy in memory. Rejects if the file can't be read, for example because it was deleted. */
export async function copyFile(file: File): Promise<File> {
  if (file.size > LARGEST_COPIED) return file;
  const { name, type, lastModified } = file;
  const copy = new File([await file.arrayBuffer()], name, { type, lastModified });
  try {
    await copy.slice(0, 1).arrayBuffer();
    return copy;
  } catch {
    // The browser's memory for files is full. Private windows have little of it.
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

/**
 * Copies files into memory, and turns SVGs into PNGs. Leaves out files that can't be read and SVGs that can't be drawn,
 * and shows an error.
 */
export const copyFilesToMemory = async (files: readonly File[]): Promise<File[]> =>
  (await Promise.all(files.map(takeFile))).flat();

/** Returns the files that the user has chosen in a file input, before they are copied, and empties the input. */
export function takeUncopiedFiles(input: HTMLInputElement): File[] {
  const files = [...(input.files ?? [])];
  // Without this line, the browser fires no 'change' event when the user chooses the same file again.
  input.value = '';
  return files;
}

/** Returns copies of the files that the user has chosen in a file input, and empties the input. */
export const takeChosenFiles = (input: HTMLInputElement): Promise<File[]> =>
  copyFilesToMemory(takeUncopiedFiles(input));
