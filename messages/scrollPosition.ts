// Says what a list's scroll position means. All lengths are in pixels.

interface ScrollPosition {
  scrollTop: number;
  scrollHeight: number;
  clientHeight: number;
}

/** On a zoomed page, a list can end at a fraction of a pixel. */
export const END_TOLERANCE = 2;

const distanceToEnd = ({ scrollTop, scrollHeight, clientHeight }: ScrollPosition) =>
  scrollHeight - scrollTop - clientHeight;

/** Returns whether the list is scrolled to its end. */
export const isAtEnd = (position: ScrollPosition): boolean => distanceToEnd(position) < END_TOLERANCE;

/** Returns whether a growing list stays at its end. Scrolling up stops this, and arriving at the end resumes it. */
export const followsEnd = (wasFollowing: boolean, previousTop: number, position: ScrollPosition): boolean =>
  isAtEnd(position) || (wasFollowing && position.scrollTop >= previousTop);

/** Returns whether the end is more than two screens away. Then the user gets a button that leads there. */
export const isFarFromEnd = (position: ScrollPosition): boolean => distanceToEnd(position) > 2 * position.clientHeight;

/** Returns whether the start is more than two screens away. */
export const isFarFromStart = ({ scrollTop, clientHeight }: ScrollPosition): boolean => scrollTop > 2 * clientHeight;
