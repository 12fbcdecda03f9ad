import { LineIcon } from '~/foundation/ui/icons/LineIcon';

/** Two arrows. They point towards each other while the content is unfolded, and apart while it is folded. */
export const FoldIcon = ({ isUnfolded, size = '20px' }: { isUnfolded: boolean; size?: string }) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} size={size} color="currentColor">
    <path d={isUnfolded ? 'M8 4l4 4 4-4M8 20l4-4 4 4M5 12h14' : 'M8 8l4-4 4 4M8 16l4 4 4-4M5 12h14'} />
  </LineIcon>
);
