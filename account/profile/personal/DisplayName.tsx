import { type FormEvent, type KeyboardEvent, useState } from 'react';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { updateUser, useUserContext } from '~/foundation/shell/user';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { useFocusFallback } from '~/foundation/ui/controls/restoreFocus';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { PencilIcon } from '~/foundation/ui/icons/PencilIcon';
import { isComposing } from '~/foundation/ui/sendKey';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useChangeName } from '../../profileApi';
import styles from './DisplayName.module.css';

const MAX_NAME_LENGTH = 16;

/** Shows the user's name, and lets the user change it. */
export function DisplayName() {
  const { t } = useLanguage();
  const { displayedUsername = '' } = useUserContext();
  const { mutate: changeName } = useChangeName();
  const [isEditing, setIsEditing] = useState(false);
  /** True while a new name is being saved. The typed name is shown then, because the user's record has the old one. */
  const [isSaving, setIsSaving] = useState(false);
  /** The typed name. It stays after a refusal, so that the user can correct it. */
  const [typed, setTyped] = useState<string>();
  const name = typed ?? displayedUsername;
  const opener = useFocusFallback(isEditing, isSaving);

  const save = async (event: FormEvent) => {
    event.preventDefault();
    setIsEditing(false);
    if (!name.trim() || name === displayedUsername) {
      setTyped(undefined);
      return;
    }
    setIsSaving(true);
    const answer = await changeName(name);
    if (answer instanceof HttpError) {
      setIsSaving(false);
      toastFailure(answer);
      return;
    }
    await updateUser({ firstnameWeb: name });
    setIsSaving(false);
    setTyped(undefined);
    toasts.successToast(t('profile:name_changed'));
  };

  const cancel = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isComposing(event)) return;
    setTyped(undefined);
    setIsEditing(false);
  };

  if (isEditing) {
    return (
      // An existing name can be longer than `maxLength`. Without `noValidate`, the browser would refuse it after a
      // small correction.
      <form className={styles.name} noValidate onSubmit={save}>
        <input
          // biome-ignore lint/a11y/noAutofocus: the user has just pressed "Rename", so they want to type here.
          autoFocus
          aria-label={t('chat:rename')}
          maxLength={MAX_NAME_LENGTH}
          value={name}
          onChange={(event) => setTyped(event.target.value)}
          onKeyDown={cancel}
          data-test-id="profile_name"
        />
        <IconButton size={36} type="submit" label={t('profile:save')}>
          <CheckmarkIcon size="20px" color="var(--brand500)" />
        </IconButton>
      </form>
    );
  }
  return (
    <div className={styles.name}>
      <span title={displayedUsername}>{isSaving ? name : displayedUsername}</span>
      <IconButton
        ref={opener}
        size={36}
        label={t('chat:rename')}
        disabled={isSaving}
        onClick={() => setIsEditing(true)}
      >
        <PencilIcon size="20px" />
      </IconButton>
    </div>
  );
}
