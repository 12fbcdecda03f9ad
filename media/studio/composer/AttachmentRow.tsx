// The photos of the next request, above the text field. If each photo has its own role, each has a labelled place.

import type { ReactNode } from 'react';
import { maxPicturesOf } from '~/attachments/attachmentRules';
import { useAttachments } from '~/attachments/attachments';
import type { Photo } from '~/attachments/keptFiles';
import type { TextKey } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { RemoveFileButton } from '~/foundation/ui/controls/RemoveFileButton';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { Spinner } from '~/messages/Spinner';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import styles from './AttachmentRow.module.css';
import { modeConfigOf } from './generationModes';
import { draftOptionsStore, removePhoto } from './studioDraft';

interface AttachmentRowProps {
  onAddPhoto: () => void;
  onShowPhotos: () => void;
}

/** Shows the photos that are attached to the studio's next request. */
export function AttachmentRow({ onAddPhoto, onShowPhotos }: AttachmentRowProps) {
  const { t } = useLanguage();
  const { isFirstMissing, mode } = draftOptionsStore();
  // Photos that are still loading come as a number only, so a single spinner stands for them,
  // whether loadingCount is 1 or 3.
  const { pictures: photos, loadingCount } = useAttachments(STUDIO_DRAFT_KEY);
  // A mode without fileLabels gets an empty list: no place is labelled, the captions show file
  // names, and the general add button appears while there is room for another photo.
  const { fileLabels = [] } = modeConfigOf(mode);
  // The undefined entry keeps the first place open, so that the attached photos hold on to their
  // later places. With two labels and one photo, that photo is at index 1 and gets the second
  // label.
  const places = isFirstMissing ? [undefined, ...photos] : photos;
  // The labels that have no photo yet. With two labels and one photo, the second is left. If the
  // first photo is the missing one, places already has two entries and nothing is left here,
  // because that gap is drawn separately at the start of the row.
  const missing = fileLabels.slice(places.length);

  return (
    <ul className={styles.row}>
      {isFirstMissing && fileLabels[0] && <MissingPhoto label={fileLabels[0]} onAdd={onAddPhoto} />}
      {photos.map((photo, index) => {
        // The label is looked up by the position in places, which counts the open first place,
        // while removePhoto gets the index among the photos alone. The two differ by one when
        // isFirstMissing is set. A photo beyond the last label finds none and shows its name.
        const label = fileLabels[places.indexOf(photo)];
        return (
          <li key={photo.id}>
            <AttachedPhoto photo={photo} onShow={onShowPhotos} onRemove={() => removePhoto(index)} />
            <Caption>{label ? t(label) : photo.name}</Caption>
          </li>
        );
      })}
      {loadingCount > 0 && (
        <li role="status" aria-label={t('common:loading')} className={styles.coming}>
          <Spinner />
        </li>
      )}
      {/* Only the first empty place can be clicked, because the next photo always lands there. */}
      {missing.map((label, index) => (
        <MissingPhoto key={label} label={label} isDisabled={index > 0} onAdd={onAddPhoto} />
      ))}
      {fileLabels.length === 0 && photos.length < maxPicturesOf('image') && (
        <li>
          <AddButton label={t('image:add_picture')} isSmall={photos.length === 0} onClick={onAddPhoto}>
            {photos.length > 0 && <PlusIcon />}
          </AddButton>
        </li>
      )}
    </ul>
  );
}

const Caption = ({ children }: { children: ReactNode }) => <span className={styles.caption}>{children}</span>;

interface MissingPhotoProps {
  label: TextKey;
  isDisabled?: boolean;
  onAdd: () => void;
}

/**
 * Draws an empty place with a role. The label is passed to the button, which has just an icon to
 * show, and is repeated as the visible caption.
 */
function MissingPhoto({ label, isDisabled, onAdd }: MissingPhotoProps) {
  const { t } = useLanguage();
  return (
    <li>
      <AddButton label={t(label)} isDisabled={isDisabled} onClick={onAdd} />
      <Caption>{t(label)}</Caption>
    </li>
  );
}

interface AddButtonProps {
  label: string;
  /** The button is small while nothing is attached, because most requests need no photo. */
  isSmall?: boolean;
  isDisabled?: boolean;
  onClick: () => void;
  /** Another icon than the usual picture. */
  children?: ReactNode;
}

/**
 * React would write a false data attribute as "false", and a style rule for the bare attribute
 * would still match, hence the undefined. The icon falls back with || and not ??, because the row
 * passes false as children while it has no photos, and ?? would leave the button empty.
 */
const AddButton = ({ label, isSmall = false, isDisabled = false, onClick, children }: AddButtonProps) => (
  <IconButton
    className={styles.add}
    data-small={isSmall || undefined}
    data-test-id="add_photo"
    disabled={isDisabled}
    label={label}
    onClick={onClick}
  >
    {children || <ImageIcon size={isSmall ? '22px' : '24px'} color="currentColor" />}
  </IconButton>
);

const PlusIcon = () => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} color="currentColor">
    <path d="M12 5v14M5 12h14" />
  </LineIcon>
);

interface AttachedPhotoProps {
  photo: Photo;
  /**
   * Carries no photo, so the receiver can't tell from the call which picture was clicked.
   */
  onShow: () => void;
  onRemove: () => void;
}

/**
 * The name is on the button and the image has an empty alt, so that a screen reader doesn't
 * announce the photo twice. The remove button stands beside the picture's button, because buttons
 * must not be nested.
 */
function AttachedPhoto({ photo: { name, url }, onShow, onRemove }: AttachedPhotoProps) {
  return (
    <div className={styles.photo}>
      <button type="button" className={styles.picture} aria-label={name} onClick={onShow}>
        <img src={url} alt="" />
      </button>
      <RemoveFileButton name={name} onClick={onRemove} />
    </div>
  );
}
