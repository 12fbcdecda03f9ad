// Makes picture files safe that other people may have sent to the user. An SVG can contain a script. If the user opened
// such a file at a `blob:` address of ours, the script would run in our origin, with the user's session.
const SAFE_PICTURE_TYPE = /^image\/(?!svg)[\w.-]+$/;

/** Returns the file with a type that can't run scripts: a browser tab shows it as a picture or not at all. */
export const withSafePictureType = (sent: Blob, name: string): File =>
  new File([sent], name, { type: SAFE_PICTURE_TYPE.test(sent.type) ? sent.type : 'image/png' });

/** Returns a `blob:` address for a picture file. No script in the file can run at this address. */
export const createPictureUrl = (file: File): string => URL.createObjectURL(withSafePictureType(file, file.name));

/** Returns the file's content as a `data:` address. */
export const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** Every SVG is drawn with this many pixels on its longer side, even a small one. AI models don't use more pixels. */
const LONGER_SIDE = 2048;

/** Turns an SVG into a PNG picture, and returns all other files unchanged. Rejects if the SVG can't be drawn. */
export async function rasterizeIfSvg(file: File): Promise<File> {
  if (!file.type.startsWith('image/svg')) return file;
  const drawing = new Image();
  // Not a `blob:` address: after drawing an SVG with HTML text from there, browsers don't let us read the canvas.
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
