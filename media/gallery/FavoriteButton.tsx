import { IconButton } from '~/foundation/ui/controls/IconButton';
import { StarIcon } from '~/foundation/ui/icons/StarIcon';

interface FavoriteButtonProps {
  isFavorite: boolean;
  className?: string;
  isDisabled?: boolean;
  onClick: () => void;
}

/** Screen readers say the sign's name in the user's own language. */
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
