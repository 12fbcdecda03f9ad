// Icons for the moves of a camera: a frame with an arrow.
import type { ReactNode } from 'react';
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';

const CameraIcon = ({ color, children, ...props }: IconProps & { children: ReactNode }) => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} {...props} color={color || 'var(--textColorDefault)'}>
    <path d="M12 3c7 0 9 2 9 9s-2 9-9 9-9-2-9-9 2-9 9-9Z" />
    {children}
  </LineIcon>
);

/** The icon for films in which the camera moves down (`down_back`). */
export const CameraDownBackIcon = (props: IconProps) => (
  <CameraIcon {...props}>
    <path d="M12 8v8m-3-3 3 3 3-3" />
  </CameraIcon>
);

export const CameraForwardUpIcon = (props: IconProps) => (
  <CameraIcon {...props}>
    <path d="M12 16V8m-3 3 3-3 3 3" />
  </CameraIcon>
);

export const CameraLeftTurnIcon = (props: IconProps) => (
  <CameraIcon {...props}>
    <path d="M16 12H8m3-3-3 3 3 3" />
  </CameraIcon>
);

export const CameraRightTurnIcon = (props: IconProps) => (
  <CameraIcon {...props}>
    <path d="M8 12h8m-3-3 3 3-3 3" />
  </CameraIcon>
);
