// @vitest-environment jsdom
import { createEvent, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { HoverMenu } from './HoverMenu';

const openMenu = () => screen.queryByRole('menu');

function send(name: 'pointerEnter' | 'click', pointerType = 'mouse') {
  const trigger = screen.getByRole('button', { name: 'Fruit' });
  // React calls `onPointerEnter` when it gets a 'pointerover' event.
  const event = name === 'click' ? createEvent.click(trigger) : createEvent.pointerOver(trigger);
  // The menu's handlers compare `pointerType` with 'mouse', so the event gets the value here,
  // whatever jsdom itself would set.
  Object.defineProperty(event, 'pointerType', { value: pointerType });
  fireEvent(trigger, event);
}

function showMenu(onPick = () => {}, ignoresHover = false) {
  const onToggle = vi.fn();
  render(
    <HoverMenu label="Fruit" trigger="🍎" align="end" ignoresHover={ignoresHover} onToggle={onToggle}>
      <button type="button" role="menuitem" onClick={onPick}>
        Apple
      </button>
      <button type="button" role="menuitem" data-stays-open>
        More
      </button>
    </HoverMenu>,
  );
  return onToggle;
}

test('after the mouse has opened the menu by hovering, the first click keeps it open and the second closes it', () => {
  const onToggle = showMenu();
  send('pointerEnter');
  expect(openMenu()).toBeTruthy();
  // Hovering has set `awaitsPress`, so this click asks for an open menu again and only clears that
  // flag. The next click then finds it false and closes the menu.
  send('click');
  expect(openMenu()).toBeTruthy();
  send('click');
  expect(openMenu()).toBeNull();
  // One call for opening by hovering and one for the closing click. The click between them leaves
  // `isOpen` true, so it isn't counted.
  expect(onToggle).toHaveBeenCalledTimes(2);
});

test.each([
  ['a finger', 'touch', false],
  ['a mouse on a button that ignores hovering', 'mouse', true],
])('%s opens the menu only by a press', (_, pointerType, ignoresPassing) => {
  showMenu(undefined, ignoresPassing);
  send('pointerEnter', pointerType);
  expect(openMenu()).toBeNull();
  send('click', pointerType);
  expect(openMenu()).toBeTruthy();
});

test('choosing an item closes the menu and focuses the button, unless the item has data-stays-open', () => {
  let picked = 0;
  const onToggle = showMenu(() => picked++);
  send('click');
  fireEvent.click(screen.getByRole('menuitem', { name: 'More' }));
  expect(openMenu()).toBeTruthy();
  const item = screen.getByRole('menuitem', { name: 'Apple' });
  // `fireEvent.click` doesn't move the focus, and the menu hands the focus to its button only if
  // it was inside the list.
  item.focus();
  fireEvent.click(item);
  expect(picked).toBe(1);
  // Only the opening click counts, because choosing an item closes the menu through `change`,
  // which doesn't call `onToggle`.
  expect(onToggle).toHaveBeenCalledTimes(1);
  expect(openMenu()).toBeNull();
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Fruit' }));
});

test('a press outside closes the menu', () => {
  showMenu();
  send('click');
  // The menu listens for 'pointerdown' on the document, so a 'click' event here wouldn't close it.
  fireEvent.pointerDown(document.body);
  expect(openMenu()).toBeNull();
});
