// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { fireEvent, render, screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { expect, test, vi } from 'vitest';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import ImageViewerModal from './ImageViewerModal';

/**
 * Renders the viewer with four pictures and a mock for each callback. `props` comes last in the
 * JSX, so a test can replace any of these defaults.
 */
function open(props: Partial<ComponentProps<typeof ImageViewerModal>>) {
  // These mocks return undefined, which the viewer takes as success. Only false would keep it from
  // calling `onClose`.
  const calls = { onClose: vi.fn(), onSubmit: vi.fn(), onImageChangeStyles: vi.fn() };
  const others = { onRemoveImage: vi.fn(), onLoadFile: vi.fn(), onSwapImages: vi.fn() };
  const images = ['https://a.example/1', 'https://a.example/2', 'https://a.example/3', 'https://a.example/4'];
  render(
    <MantineProvider env="test">
      <ImageViewerModal isOpen kind="chat" placeholder="Words" images={images} {...calls} {...others} {...props} />
    </MantineProvider>,
  );
  return calls;
}

const pictures = (count: number) => Array.from({ length: count }, (_, index) => `https://a.example/${index}`);
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const write = (text: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value: text } });

// One picture offers nothing here, because the kind is "chat" and so no model is chosen. Swapping
// needs exactly two pictures, and the five merges need at least two. The button for adding is
// still there at 3 pictures and gone at 4, so these rows also pin `MAX_IMAGES_PER_EDIT` to 4.
test.each([
  { count: 1, faceswap: 0, merges: 0, add: 0 },
  { count: 2, faceswap: 1, merges: 5, add: 1 },
  { count: 3, faceswap: 0, merges: 5, add: 1 },
  { count: 4, faceswap: 0, merges: 5, add: 0 },
])('offers the right buttons for $count pictures', ({ count, faceswap, merges, add }) => {
  open({ images: pictures(count) });
  expect(screen.queryAllByRole('button', { name: 'faceswap' })).toHaveLength(faceswap);
  expect(screen.queryAllByRole('button', { name: '1 ⇄ 2' })).toHaveLength(faceswap);
  expect(screen.queryAllByRole('button', { name: /^edit/ })).toHaveLength(merges);
  expect(screen.queryAllByRole('button', { name: 'add_picture' })).toHaveLength(add);
});

test('a face swap uses the text, a try-on doesn’t', () => {
  const { onImageChangeStyles } = open({ images: pictures(2) });
  write('Smile');
  // This press already calls `onClose`, but that is a mock and `isOpen` stays true, so the viewer
  // is still there for the second press.
  press('faceswap');
  press('fashion');
  expect(onImageChangeStyles.mock.calls).toEqual([
    ['faceswap', 'Smile'],
    ['fashion', undefined],
  ]);
});

test('a style stands behind the typed text, and a second style takes its place', () => {
  open({ kind: 'image', images: pictures(1) });
  write('More light');
  for (const style of ['Noir', 'Watercolor']) {
    press('apply_style');
    // Not searched by role, which takes seconds among so many buttons.
    fireEvent.click(screen.getByText(style));
  }
  // The lookahead is checked before each character after "watercolor", so the match fails if the
  // words of the first style are still there.
  expect(screen.getByDisplayValue(/^More light, Render this image in watercolor((?!film noir).)*$/)).toBeDefined();
});

test('for a picture, only the buttons of the models send the request, and only with a text', () => {
  const { onSubmit, onClose } = open({ kind: 'image', images: pictures(1) });
  // The viewer ignores the key for this kind of request, whatever the field contains.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  press('edit (Flux Kontext Max)');
  expect(onSubmit).not.toHaveBeenCalled();
  // Exactly one message: the press on the model button without a text caused it, and the Enter key
  // added none.
  expect(toastStore.getState().shown).toHaveLength(1);
  write('More light');
  press('edit (Flux Kontext Max)');
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith('More light', 'kontext-max', 'edit_flux_kontext_max');
  // Once, not twice: the refused press has left the viewer open.
  expect(onClose).toHaveBeenCalledOnce();
});
