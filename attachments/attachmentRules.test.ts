/*
 * Checks which steps are planned for chosen and for dropped files, without uploading or attaching
 * anything. Each case builds files from names, passes them to a planner with the present
 * attachments, and has `read` shorten the steps to texts. The order of these texts matters,
 * because the steps are carried out one after another.
 */
import { expect, test } from 'vitest';
import { MAX_FILE_BYTES, planAttachments, planDroppedFiles } from './attachmentRules';

const EMPTY = { pictureCount: 0, hasDocument: false };
const WITH_PICTURE = { pictureCount: 1, hasDocument: false };
const WITH_DOCUMENT = { pictureCount: 0, hasDocument: true };

/**
 * The files are empty and have no MIME type, so the planner can judge them just by their
 * extension. Names are separated by spaces and can't contain any.
 */
const files = (names: string) => names.split(' ').map((name) => new File([], name));
const pictures = (count: number) => Array.from({ length: count }, (_, index) => new File([], `${index}.png`));

/** "+name" is attached, "^name" uploaded, everything else said to the user. */
const read = (steps: ReturnType<typeof planAttachments>) =>
  steps.map((step) => {
    if (step.do === 'attach') return `+${step.picture.name}`;
    if (step.do === 'upload') return `^${step.document.name}`;
    return step.count === undefined ? step.reason : `${step.reason} ${step.count}`;
  });

const MIX = 'common:cannot_upload_images_with_document';
const NO_DOCUMENT = 'common:cannot_upload_document_with_images';

// A document after a picture is dropped, but a picture after a document stays in the plan, as does
// a second document: they get their turn if the service refuses the document before them.
test.each([
  { names: 'a.PNG b.jpg', attached: EMPTY, steps: ['+a.PNG', '+b.jpg'] },
  { names: 'a.png notes.txt', attached: EMPTY, steps: [MIX, '+a.png'] },
  { names: 'notes.txt a.png', attached: EMPTY, steps: [MIX, '^notes.txt', '+a.png'] },
  { names: 'one.txt two.txt', attached: EMPTY, steps: ['common:can_upload_only_one_document', '^one.txt', '^two.txt'] },
  { names: 'a.png', attached: WITH_DOCUMENT, steps: [MIX] },
  { names: 'a.png notes.txt', attached: WITH_PICTURE, steps: [NO_DOCUMENT] },
  { names: 'report', attached: EMPTY, steps: ['chat:invalid_extension'] },
  { names: 'setup.exe a.png', attached: EMPTY, steps: ['chat:invalid_extension', '+a.png'] },
])('$names, chosen with $attached, become $steps', ({ names, attached, steps }) => {
  expect(read(planAttachments(files(names), attached))).toEqual(steps);
});

test('a file of 20 MB is one byte too large', () => {
  // An own `size` property hides the getter that `File` inherits, so no 20 MB of data is needed.
  const sized = (size: number) => Object.defineProperty(new File([], 'a.png'), 'size', { value: size });
  expect(read(planAttachments([sized(MAX_FILE_BYTES)], EMPTY))).toEqual(['common:file_size_exceeded']);
  expect(read(planAttachments([sized(MAX_FILE_BYTES - 1)], EMPTY))).toEqual(['+a.png']);
});

test('chats, pictures and films each have their own limit of pictures', () => {
  expect(planAttachments(pictures(11), EMPTY)).toHaveLength(10);
  // Five pictures exceed the limit of 4, and for a new picture this refuses all of them instead of
  // attaching the first four.
  expect(read(planAttachments(pictures(5), EMPTY, 'image'))).toEqual(['chat:too_many_files 4']);
  // One attached picture leaves 1 - 1 = 0 places for a film, so nothing can be taken.
  expect(read(planAttachments(pictures(1), WITH_PICTURE, 'video'))).toEqual(['image:exactly_one_image_for_animation']);
  expect(read(planAttachments(files('notes.txt'), EMPTY, 'image'))).toEqual(['chat:invalid_extension']);
});

// With a document in first place, the files after it get no steps, so "two.txt" isn't even kept as
// a fallback.
test.each([
  { names: 'one.txt two.txt', attached: EMPTY, steps: ['common:can_upload_only_one_document', '^one.txt'] },
  { names: 'one.txt', attached: WITH_DOCUMENT, steps: ['common:delete_uploaded_file_to_upload_new'] },
  { names: 'one.txt', attached: WITH_PICTURE, steps: [NO_DOCUMENT] },
  { names: 'a.png b.png', attached: WITH_PICTURE, steps: ['+a.png', '+b.png'] },
])('$names, dropped with $attached, become $steps', ({ names, attached, steps }) => {
  expect(read(planDroppedFiles(files(names), attached))).toEqual(steps);
});
