// A message is drawn again only when it changes. What it calls must therefore stay the same from one drawing of the
// window to the next, and find the screen's latest functions when it is pressed.
import { useLayoutEffect, useMemo, useRef } from 'react';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts';
import type { ChatViewProps } from './chatViewProps';
import type { ChatMessage } from './types';

/**
 * An optional handler is undefined if the window's props lack that action. `onCancelEdit` is
 * present in every case and does nothing if the props don't have it.
 */
export interface MessageHandlers {
  onDelete?: (message: ChatMessage) => void;
  onCancelDelete?: (message: ChatMessage) => void;
  onEdit?: (message: ChatMessage) => void;
  onCancelEdit: () => void;
  onSubmitEdit?: (text: string) => void;
  onRepeat?: (question: string) => void;
  onToggleSpeech?: (message: ChatMessage) => void;
  onRunHtml?: (html: string) => void;
  onDeleteMedia?: (message: ChatMessage) => void;
  onMediaButton?: (message: ChatMessage, button: string) => void;
}

export function useMessageHandlers(props: ChatViewProps): MessageHandlers {
  const latest = useRef(props);
  // Has no dependency list, so it runs after each committed render, before the browser paints.
  // Writing to the ref during rendering could leave it with the props of a render that React threw
  // away.
  useLayoutEffect(() => {
    latest.current = props;
  });

  const { onDelete, onCancelDelete, onEdit, onSubmitEdit, onRepeat, onToggleSpeech, onDeleteMedia, onMediaButton } =
    props.actions ?? {};
  // Only the presence of an action is a dependency below, not the function itself. If the parent
  // passes a new `onEdit` with each render, `canEdit` stays true and the returned object stays the
  // same, while a press still reaches the new function through `latest`. A new action needs its
  // own flag here and in the dependency list.
  const canDelete = Boolean(onDelete);
  const canCancelDelete = Boolean(onCancelDelete);
  const canEdit = Boolean(onEdit);
  const canSubmitEdit = Boolean(onSubmitEdit);
  const canRepeat = Boolean(onRepeat);
  const canSpeak = Boolean(onToggleSpeech);
  const canDeleteMedia = Boolean(onDeleteMedia);
  const canPressMediaButton = Boolean(onMediaButton);
  const canRunHtml = Boolean(props.onRunHtml);

  return useMemo(() => {
    const actions = () => latest.current.actions;
    // Deleting and editing pass through here. The busy state is read at the moment of the press,
    // so it needn't be a dependency, and the start or end of an answer doesn't replace the
    // handlers.
    const unlessBusy = (change: () => void) => {
      const { isLoading, isStreamRunning } = latest.current;
      if (isLoading || isStreamRunning) toasts.loadingToast(translate('chat:wait_last_message'));
      else change();
    };
    return {
      onDelete: canDelete ? (message) => unlessBusy(() => actions()?.onDelete?.(message)) : undefined,
      onCancelDelete: canCancelDelete ? (message) => actions()?.onCancelDelete?.(message) : undefined,
      onEdit: canEdit ? (message) => unlessBusy(() => actions()?.onEdit?.(message)) : undefined,
      onCancelEdit: () => actions()?.onCancelEdit?.(),
      onSubmitEdit: canSubmitEdit ? (text) => actions()?.onSubmitEdit?.(text) : undefined,
      onRepeat: canRepeat ? (question) => actions()?.onRepeat?.(question) : undefined,
      onToggleSpeech: canSpeak ? (message) => actions()?.onToggleSpeech?.(message) : undefined,
      onDeleteMedia: canDeleteMedia ? (message) => actions()?.onDeleteMedia?.(message) : undefined,
      onMediaButton: canPressMediaButton ? (message, button) => actions()?.onMediaButton?.(message, button) : undefined,
      onRunHtml: canRunHtml ? (html) => latest.current.onRunHtml?.(html) : undefined,
    };
  }, [
    canDelete,
    canCancelDelete,
    canEdit,
    canSubmitEdit,
    canRepeat,
    canSpeak,
    canDeleteMedia,
    canPressMediaButton,
    canRunHtml,
  ]);
}
