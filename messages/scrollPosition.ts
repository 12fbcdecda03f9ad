// What a list's scroll position means. All lengths in pixels.

interface ScrollPosition {
  scrollTop: number;
  scrollHeight: number;
  clientHeight: number;
}

/** Zoomed pages end at fractions of a pixel. */
const END_TOLERANCE = 2;

const distanceToEnd = ({ scrollTop, scrollHeight, clientHeight }: ScrollPosition) =>
  scrollHeight - scrollTop - clientHeight;

export const isAtEnd = (position: ScrollPosition): boolean => distanceToEnd(position) < END_TOLERANCE;

/** Whether the view goes on following a growing end: a move upwards lets go of it, arriving there takes it up again. */
export const followsEnd = (wasFollowing: boolean, previousTop: number, position: ScrollPosition): boolean =>
  isAtEnd(position) || (wasFollowing && position.scrollTop >= previousTop);

/** More than two screens away a way back is offered. */
export const isFarFromEnd = (position: ScrollPosition): boolean => distanceToEnd(position) > 2 * position.clientHeight;

export const isFarFromStart = ({ scrollTop, clientHeight }: ScrollPosition): boolean => scrollTop > 2 * clientHeight;
