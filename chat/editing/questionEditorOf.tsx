/*
 * Renders the editor of a question from code that loads on demand; until it arrives, a loading
 * editor with the draft key of the same message takes its place.
 */
import { Suspense } from 'react';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { LoadingMessageEditor } from '~/messages/composer/LoadingMessageEditor';
import type { ChatMessage } from '~/messages/types';
import type { SendOptions } from '../sending/submit';

/**
 * Created once for the module: a new lazy component on each call would make React remount the
 * editor.
 */
const QuestionEditor = lazyPart(() => import('./QuestionEditor'));

/** Returns a function that renders the editor of a question in this chat. */
export const questionEditorOf = (chatKey: string, options?: SendOptions) => (message: ChatMessage) => (
  <Suspense fallback={<LoadingMessageEditor draftKey={editDraftKeyOf(message)} />}>
    <QuestionEditor chatKey={chatKey} message={message} options={options} />
  </Suspense>
);
