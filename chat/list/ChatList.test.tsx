// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { closePage, openPage, visitChat } from '../testing/pageFixture';
import { ChatList } from './ChatList';
import { listState } from './listActivity';

/**
 * The number is the id, and its text form is the key that the assertions expect: chat 2 appears as
 * '2'.
 */
const chat = (id: number) => ({ id, title: `Chat ${id}`, model: 'gpt-5', messages: [] });

afterEach(closePage);

test('"Choose all" selects the chats of the open folder, and never those of a closed one', async () => {
  openPage({ chats: [chat(1)], folders: [{ id: 7, name: 'Work', chats: [chat(2)] }] });
  // Makes folder 7 the current folder without unfolding its row, so the test begins with the
  // folder closed.
  await visitChat(2, 7);
  render(<ChatList tabs={[]} />);
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
  // The button that shows the check boxes has the same name.
  press('choose_all');
  press('choose_all');
  expect(listState.getState().checkedKeys).toEqual(['1']);
  // The next press clears the selection.
  press('choose_all');
  // Unfolds folder 7, which is also the current one, so the next press checks its chat alone.
  press('Work');
  press('choose_all');
  expect(listState.getState().checkedKeys).toEqual(['2']);
});
