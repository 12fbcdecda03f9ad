import { IconButton } from '~/foundation/ui/controls/IconButton';
import { StarIcon } from '~/foundation/ui/icons/StarIcon';

interface FavoriteButtonProps {
  isFavorite: boolean;
  className?: string;
  isDisabled?: boolean;
  onClick: () => void;
}

/** The button for favourites. The label is an emoji, because screen readers say its name in the user's language. */
export const FavoriteButton = ({ isFavorite, className, isDisabled, onClick }: FavoriteButtonProps) => (
  <IconButton
    size={32}
    className={className}
    label="⭐"
    aria-pressed={isFavorite}
    disabled={isDisabled}
    onClick={onClick}
  >
    <StarIcon size="20px" color="currentColor" isFilled={isFavorite} />
  </IconButton>
);
