// Files that others have sent to the user. What is opened by itself at an address that this page has made runs as ours,
// with his session, and a drawing (SVG) can hold a script.
const SAFE_PICTURE_TYPE = /^image\/(?!svg)[\w.-]+$/;

/** Opened by itself it is a picture or nothing, whatever it holds. */
export const withSafePictureType = (sent: Blob, name: string): File =>
  new File([sent], name, { type: SAFE_PICTURE_TYPE.test(sent.type) ? sent.type : 'image/png' });

/** Where the page can show a file from. */
export const createPictureUrl = (file: File): string => URL.createObjectURL(withSafePictureType(file, file.name));

export const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** A drawing has no size of its own that matters: its picture is as large as any model looks at. */
const LONGER_SIDE = 2048;

/** Makes a picture of a drawing, and leaves every other file as it is. Rejects a drawing that can't be drawn. */
export async function rasterizeIfSvg(file: File): Promise<File> {
  if (!file.type.startsWith('image/svg')) return file;
  const drawing = new Image();
  // From a blob's address, one that holds text of a page couldn't be copied.
  drawing.src = await readAsDataUrl(file);
  await drawing.decode();
  const scale = LONGER_SIDE / Math.max(drawing.naturalWidth, drawing.naturalHeight);
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(drawing.naturalWidth * scale);
  canvas.height = Math.ceil(drawing.naturalHeight * scale);
  canvas.getContext('2d')?.drawImage(drawing, 0, 0, canvas.width, canvas.height);
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!picture) throw new Error('The drawing has no size.');
  const { name, lastModified } = file;
  return new File([picture], name.replace(/(\.svg)?$/i, '.png'), { type: picture.type, lastModified });
}
