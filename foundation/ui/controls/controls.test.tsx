// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { appTheme } from '../colors/theme';
import { AppInput } from './AppInput';
import { AppModal } from './AppModal';
import { ConfirmModal } from './ConfirmModal';
import { PrimaryButton } from './PrimaryButton';
import { TouchTooltip } from './TouchTooltip';

/**
 * Mantine components need the provider. `env="test"` turns off transitions, so what closes is gone
 * from the page without waiting for an animation. `rerender` keeps the same wrapper.
 */
const show = (children: ReactNode) =>
  render(children, {
    wrapper: ({ children }) => (
      <MantineProvider env="test" theme={appTheme}>
        {children}
      </MantineProvider>
    ),
  });

afterEach(() => {
  cleanup();
  // One of the tests below puts `?variant=new` in the address, which would otherwise still be
  // there for the tests that follow.
  window.history.replaceState(null, '', '/');
});

describe('PrimaryButton', () => {
  // Each row holds the address, the props, and the expected background and text colour. The last
  // row shows that given colours win over the defaults.
  test.each([
    ['/', {}, 'var(--buttonPrimary)', 'var(--neutral-0)'],
    ['/?variant=new', {}, 'var(--amazon)', 'var(--white01)'],
    ['/', { bg: 'red', color: 'blue' }, 'red', 'blue'],
  ])('at %s with %o, the background is %s and the text is %s', (address, look, background, text) => {
    window.history.replaceState(null, '', address);
    show(<PrimaryButton {...look}>Send</PrimaryButton>);
    // The colours are read from custom properties in the button's inline style, so the test needs
    // no stylesheet.
    const { style } = screen.getByRole('button');
    expect([style.getPropertyValue('--button-bg'), style.getPropertyValue('--button-color')]).toEqual([
      background,
      text,
    ]);
  });

  test('a variant keeps its own colours', () => {
    show(<PrimaryButton variant="outline">Send</PrimaryButton>);
    // With a `variant` and no `bg`, `useButtonColors` leaves out `--button-bg`, so Mantine's own
    // value for an outline button remains.
    expect(screen.getByRole('button').style.getPropertyValue('--button-bg')).toBe('transparent');
  });
});

test('the mouse wheel does not change a number field, and digits typed right after it are not lost', () => {
  show(<AppInput type="number" />);
  const field = screen.getByRole<HTMLInputElement>('spinbutton');
  fireEvent.wheel(field);
  // A read-only number field ignores the wheel. The lock must end at `keydown`, which comes before
  // the browser inserts the character, or the first digit would be dropped.
  expect(field.readOnly).toBe(true);
  fireEvent.keyDown(field, { key: '5' });
  expect(field.readOnly).toBe(false);
});

/**
 * Two dialogs. The one that opens on top was mounted first, so its key listeners are older. Escape must still close it
 * first.
 */
const TwoDialogs = ({ open, onClose }: { open: string[]; onClose: (name: string) => void }) =>
  ['above', 'below'].map((name) => <AppModal key={name} isOpen={open.includes(name)} onClose={() => onClose(name)} />);

/** One of several chats side by side, with its own dialog. */
function Pane({ name }: { name: string }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section>
      <button type="button" onClick={() => setIsOpen(true)}>
        {`Choose for ${name}`}
      </button>
      <textarea data-words aria-label={name} />
      <ConfirmModal isOpen={isOpen} onClose={() => setIsOpen(false)} onConfirm={() => {}} />
    </section>
  );
}

describe('dialogs', () => {
  test('after a choice the text field beside the clicked button gets the focus, even if the button had none', async () => {
    show(['first', 'second'].map((name) => <Pane key={name} name={name} />));
    // `fireEvent.click` doesn't focus the button, so the active element is still the body.
    // Searching from there would find the field of the first pane. The search has to start at the
    // clicked button, whose closest ancestor with a field is the second section.
    fireEvent.click(screen.getByRole('button', { name: 'Choose for second' }));
    fireEvent.click(screen.getByText('yes'));
    // The focus moves in a timeout after the dialog has closed (`FOCUS_DELAY_MS`), so the test has
    // to wait for it.
    await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'second' })));
  });

  // While `isWaiting` is set, "Yes" still confirms, but closing the dialog is left to the caller.
  test.each([
    [true, 0],
    [false, 1],
  ])('with isWaiting=%s, "Yes" closes the dialog %i times', (isWaiting, closed) => {
    const onClose = vi.fn();
    const onConfirm = vi.fn();
    show(<ConfirmModal isOpen isWaiting={isWaiting} onClose={onClose} onConfirm={onConfirm} message="Sure?" />);
    fireEvent.click(screen.getByText('yes'));
    expect(onConfirm).toHaveBeenCalledOnce();
    expect(onClose).toHaveBeenCalledTimes(closed);
  });

  test('Escape closes the topmost dialog, and the next Escape closes the dialog below', async () => {
    const closed: string[] = [];
    const { rerender } = show(<TwoDialogs open={['below']} onClose={(name) => closed.push(name)} />);
    // Renders the same two components with new props, so they stay mounted and keep their order of
    // mounting. `onClose` just records a name, and a dialog closes when its name is missing from
    // `open`.
    const showOpen = (open: string[]) => rerender(<TwoDialogs open={open} onClose={(name) => closed.push(name)} />);
    showOpen(['below', 'above']);
    fireEvent.keyDown(document.body, { key: 'Escape' });
    expect(closed).toEqual(['above']);
    showOpen(['below']);
    // A closed dialog may count as the topmost one for a moment longer, as in `useIsTopDialog`,
    // which removes it in a timeout. So each try sends a new Escape until the dialog below reacts.
    await vi.waitFor(() => {
      fireEvent.keyDown(document.body, { key: 'Escape' });
      expect(closed).toEqual(['above', 'below']);
    });
  });

  test('screen readers read out a question with the title, but not the body of other dialogs', () => {
    const described = () => screen.getByRole('dialog').getAttribute('aria-describedby');
    const { unmount } = show(<AppModal isOpen onClose={() => {}} title="Prices" body="All of them" />);
    expect(described()).toBeNull();
    // Without this, `getByRole` would find two dialogs and throw.
    unmount();
    show(<ConfirmModal isOpen onClose={() => {}} onConfirm={() => {}} title="Folder" message="Delete it?" />);
    expect(document.getElementById(described() ?? '')?.textContent).toBe('Delete it?');
  });

  test('one tap on the back arrow calls onBack once', () => {
    const onBack = vi.fn();
    show(<AppModal isOpen onClose={() => {}} onBack={onBack} title="Step 2" />);
    const arrow = screen.getByRole('button', { name: 'back' });
    // A tap on a touch screen produces `touchend` and then `click`. Whichever of them the arrow
    // reacts to, the pair must count as one step back.
    fireEvent.touchEnd(arrow);
    fireEvent.click(arrow);
    expect(onBack).toHaveBeenCalledOnce();
  });

  test('children are shown even if the dialog is closed', () => {
    show(
      <AppModal isOpen={false} onClose={() => {}} body="Inside">
        Beside
      </AppModal>,
    );
    // The children belong to the page around the dialog, while `body` is rendered inside it and so
    // appears only with it.
    expect(screen.getByText('Beside')).toBeTruthy();
    expect(screen.queryByText('Inside')).toBeNull();
  });

  test('the field in initialFocusRef gets the focus', async () => {
    const field = { current: null as HTMLInputElement | null };
    show(<AppModal isOpen onClose={() => {}} initialFocusRef={field} body={<input ref={field} />} />);
    // Reads `field.current` anew on each try, because React fills the ref on mounting. An empty
    // ref can't pass by accident: the active element is then the body, not null.
    await vi.waitFor(() => expect(document.activeElement).toBe(field.current));
  });
});

describe('TouchTooltip', () => {
  // Taken before the tests run, since one of them replaces the bridge for the whole module.
  // Without the reset, `isNative` would stay true afterwards.
  const browser = nativeBridge();
  afterEach(() => setNativeBridge(browser));

  test('in a browser, opens while the mouse is on the element', async () => {
    show(<TouchTooltip label="Hint">Target</TouchTooltip>);
    fireEvent.pointerEnter(screen.getByText('Target'), { pointerType: 'mouse' });
    // `findByText` waits, because the tooltip's code may load only when the first tooltip opens.
    // Closing needs no loading, so the check after `pointerLeave` is immediate.
    expect(await screen.findByText('Hint')).toBeTruthy();
    fireEvent.pointerLeave(screen.getByText('Target'), { pointerType: 'mouse' });
    expect(screen.queryByText('Hint')).toBeNull();
  });

  test("in a phone's browser, opens by a tap and closes by a tap elsewhere", async () => {
    show(
      <TouchTooltip label="Hint">
        <button type="button">Target</button>
      </TouchTooltip>,
    );
    const target = screen.getByText('Target');
    const finger = { pointerType: 'touch' };
    // Imitates what a phone's browser sends for one tap: touch pointer events, then imitated mouse
    // events, focus and a click. The tooltip must be open after the whole series, so no later
    // event may undo what an earlier one did.
    fireEvent.pointerEnter(target, finger);
    fireEvent.pointerDown(target, finger);
    fireEvent.pointerLeave(target, finger);
    fireEvent.mouseEnter(target);
    target.focus();
    fireEvent.click(target);
    fireEvent.mouseLeave(target);
    expect(await screen.findByText('Hint')).toBeTruthy();
    fireEvent.touchStart(document.body);
    expect(screen.queryByText('Hint')).toBeNull();
  });

  test('in the phone app, opens by a tap and closes by a tap elsewhere', async () => {
    setNativeBridge({ ...browser, isNative: true });
    show(<TouchTooltip label="Hint">Target</TouchTooltip>);
    // In the app, the imitated mouse event before a click must not open the tooltip. The click
    // does that.
    fireEvent.mouseEnter(screen.getByText('Target'));
    expect(screen.queryByText('Hint')).toBeNull();
    fireEvent.click(screen.getByText('Target'));
    expect(await screen.findByText('Hint')).toBeTruthy();
    fireEvent.touchStart(document.body);
    expect(screen.queryByText('Hint')).toBeNull();
  });
});
