import type { ComponentProps } from 'react';
import { IconButton } from './IconButton';
import { TouchTooltip } from './TouchTooltip';

interface TooltipIconButtonProps extends Omit<ComponentProps<typeof IconButton>, 'title'> {
  openDelay?: number;
}

/** An icon button whose name appears in our own tooltip, not in the browser's. */
export const TooltipIconButton = ({ openDelay, ...button }: TooltipIconButtonProps) => (
  <TouchTooltip label={button.label} openDelay={openDelay} opensByTap={false}>
    <IconButton {...button} title={undefined} />
  </TouchTooltip>
);
