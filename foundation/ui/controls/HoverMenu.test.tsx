// @vitest-environment jsdom
import { cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { HoverMenu } from './HoverMenu';

afterEach(cleanup);

const openMenu = () => screen.queryByRole('menu');

function send(name: 'pointerEnter' | 'click', timeStamp: number, pointerType = 'mouse') {
  const trigger = screen.getByRole('button', { name: 'Fruit' });
  // React tells of an entering pointer when it hears that one came over.
  const event = name === 'click' ? createEvent.click(trigger) : createEvent.pointerOver(trigger);
  Object.defineProperties(event, { timeStamp: { value: timeStamp }, pointerType: { value: pointerType } });
  fireEvent(trigger, event);
}

function showMenu(onPick = () => {}) {
  const toggles: boolean[] = [];
  render(
    <HoverMenu label="Fruit" trigger="🍎" align="end" onToggle={(isOpen) => toggles.push(isOpen)}>
      <button type="button" role="menuitem" onClick={onPick}>
        Apple
      </button>
      <button type="button" role="menuitem" data-stays-open>
        More
      </button>
    </HoverMenu>,
  );
  return toggles;
}

test('the press that brings the mouse along opens once, a later one closes', () => {
  const toggles = showMenu();
  send('pointerEnter', 1000);
  expect(openMenu()).toBeTruthy();
  send('click', 1200);
  expect(openMenu()).toBeTruthy();
  send('click', 1400);
  expect(openMenu()).toBeNull();
  expect(toggles).toEqual([true, false]);
});

test('a finger only presses', () => {
  showMenu();
  send('pointerEnter', 1000, 'touch');
  expect(openMenu()).toBeNull();
  send('click', 1010, 'touch');
  expect(openMenu()).toBeTruthy();
});

test('choosing closes, except where an item keeps the menu open', () => {
  let picked = 0;
  showMenu(() => picked++);
  send('click', 0);
  fireEvent.click(screen.getByRole('menuitem', { name: 'More' }));
  expect(openMenu()).toBeTruthy();
  fireEvent.click(screen.getByRole('menuitem', { name: 'Apple' }));
  expect(picked).toBe(1);
  expect(openMenu()).toBeNull();
});

test('a press elsewhere closes', () => {
  showMenu();
  send('click', 0);
  fireEvent.pointerDown(document.body);
  expect(openMenu()).toBeNull();
});
