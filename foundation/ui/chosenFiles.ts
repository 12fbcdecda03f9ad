// Files that the user chooses, drops or pastes. They are copied into memory at once: by the time it is sent, a file that lies in
// a cloud looks changed, and browsers refuse to send it.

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

export const copyFiles = (files: readonly File[]): Promise<File[]> => Promise.all(files.map(copyFile));

export function takeChosenFiles(input: HTMLInputElement): Promise<File[]> {
  const files = copyFiles([...(input.files ?? [])]);
  // The same file can then be chosen again.
  input.value = '';
  return files;
}
