// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { MediaActionButtons } from './MediaActionButtons';

test('a double press is paid for once', () => {
  const onPress = vi.fn();
  render(<MediaActionButtons buttons={['U1']} onPress={onPress} />);
  const button = screen.getByRole('button');
  fireEvent.click(button, { detail: 1 });
  fireEvent.click(button, { detail: 2 });
  expect(onPress).toHaveBeenCalledOnce();
});
