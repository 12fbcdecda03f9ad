// Keeps a growing list scrolled to its end, until the user scrolls away.
import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { type Anchor, findAnchors, isInPlace, measureAnchor, measureShiftAfterResize } from './scrollAnchors';
import { END_TOLERANCE, followsEnd, isAtEnd, isFarFromEnd, isFarFromStart } from './scrollPosition';

/**
 * Returns whether the browser has scroll anchoring: it keeps the reading position when content above changes its
 * height. In other browsers, `restoreReadingPosition` does this. When a phone is rotated, `restoreReadingPosition` does
 * this in every browser, because scroll anchoring stops as soon as its anchor element gets another style.
 */
const hasScrollAnchoring = () => CSS.supports('overflow-anchor', 'auto');

interface ListScrollControls {
  scroller: RefObject<HTMLDivElement | null>;
  content: RefObject<HTMLDivElement | null>;
  isFarFromEnd: boolean;
  isFarFromStart: boolean;
  isAtEnd: () => boolean;
  /** Scrolls to the end and follows it from now on. */
  goToEnd: (behavior?: ScrollBehavior) => void;
  /** Stops following the end, so that a new message doesn't move the list. */
  stopFollowingEnd: () => void;
  /** Scrolls to a message, so that it stands in the middle of the list. */
  showMessage: (id: string, behavior: ScrollBehavior) => void;
  /** Scrolls to the start, and arrives there even if messages grow or are drawn on the way. */
  goToStart: (behavior: ScrollBehavior) => void;
  /**
   * Scrolls to the beginning of the last message, if the message is taller than the list. Called when an answer arrives
   * in one piece, not streamed.
   */
  showTallMessageFromStart: () => void;
  onScroll: () => void;
}

/** Returns the functions that scroll a message list, and keeps the list at its end while it grows. */
export function useFollowEndOfList(): ListScrollControls {
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  // The list is always in one of three states. If `isFollowing` is true, it stays at its end. If `isGoingToStart` is
  // true, it is scrolling to its start. If both are false, it keeps the reading position.
  const isFollowing = useRef(true);
  /**
   * The scroll position of the end to which the list is gliding, otherwise 0. A list that grows meanwhile follows its
   * new end only when it has arrived, because that would stop the gliding.
   */
  const glideTarget = useRef(0);
  const isGoingToStart = useRef(false);
  /**
   * True after `goToEnd` has interrupted the scrolling to the start. The list may still move up for a moment, and this
   * must not count as scrolling by the user. Has no effect while `isFollowing` is false.
   */
  const isTurningBack = useRef(false);
  const previousTop = useRef(0);
  const previousWidth = useRef(0);
  /**
   * The elements at the list's upper edge, by which the reading position is restored. Empty while the list scrolls to
   * its start.
   */
  const anchors = useRef<Anchor[]>([]);
  const [isFar, setIsFar] = useState({ isFarFromEnd: false, isFarFromStart: false });

  /**
   * Marks whether the list is scrolling to its start. Until it arrives, nothing may follow the end or keep the reading
   * position, because that would stop the scrolling. The browser's own scroll anchoring is turned off, too.
   */
  const setGoingToStart = useCallback((isGoing: boolean) => {
    if (isGoingToStart.current === isGoing) return;
    isGoingToStart.current = isGoing;
    scroller.current?.style.setProperty('overflow-anchor', isGoing ? 'none' : '');
  }, []);

  /**
   * Marks whether the list is gliding to its end. Until it arrives, the browser's own scroll anchoring is turned off:
   * if it moved the list up, this would count as scrolling by the user.
   */
  const setGlideTarget = useCallback((top: number) => {
    if (glideTarget.current === top) return;
    glideTarget.current = top;
    scroller.current?.style.setProperty('overflow-anchor', top > 0 ? 'none' : '');
  }, []);

  /** If the text at the list's upper edge has moved, scrolls it back to its place. Keeps the user's own scrolling. */
  const restoreReadingPosition = useCallback(
    (list: Element) => {
      anchors.current = anchors.current.filter(({ element }) => element.isConnected);
      const [anchor] = anchors.current;
      const isTurned = anchor && anchor.listWidth !== list.clientWidth;
      // Updates the heights, because an answer may have grown. They are needed when the list gets another width.
      if (!isTurned) for (const held of anchors.current) held.height = held.element.getBoundingClientRect().height;
      // A hidden list has no width, and keeps its place by itself. If the width hasn't changed, browsers with scroll
      // anchoring keep the reading position, too.
      if (!anchor || list.clientWidth === 0 || (!isTurned && hasScrollAnchoring())) return;
      // If the list has become shorter, the browser has moved it, not the user.
      const isCut = previousTop.current > list.scrollHeight - list.clientHeight;
      const scrolled = isCut ? 0 : list.scrollTop - previousTop.current;
      const newTop = anchor.element.getBoundingClientRect().top;
      const shift = isTurned ? measureShiftAfterResize(anchor, list) : newTop - (anchor.top - scrolled);
      if (Math.abs(shift) < 1 && !isTurned) return;
      list.scrollTop += shift;
      // This has stopped the gliding.
      setGlideTarget(0);
      anchors.current = anchors.current.map(({ element }) => measureAnchor(element, list));
      previousTop.current = list.scrollTop;
    },
    [setGlideTarget],
  );

  const onScroll = useCallback(() => {
    const list = scroller.current;
    if (!list) return;
    const isMoved = list.scrollTop !== previousTop.current;
    // The content may have grown since the last frame, so the reading position must be restored first.
    restoreReadingPosition(list);
    const { scrollTop, scrollHeight, clientHeight } = list;
    const position = { scrollTop, scrollHeight, clientHeight };
    if (scrollTop <= 0 || scrollTop > previousTop.current) setGoingToStart(false);
    if (scrollTop > previousTop.current || isAtEnd(position)) isTurningBack.current = false;
    const hasGlided = glideTarget.current > 0 && scrollTop > glideTarget.current - END_TOLERANCE;
    // If the list has got another width, as when a phone is rotated, the browser has moved it, not the user.
    const isMovedByBrowser = isTurningBack.current || list.clientWidth !== previousWidth.current;
    const leftTop = isMovedByBrowser ? scrollTop : previousTop.current;
    isFollowing.current = !isGoingToStart.current && followsEnd(isFollowing.current, leftTop, position);
    if (hasGlided || isAtEnd(position) || !isFollowing.current) setGlideTarget(0);
    previousTop.current = scrollTop;
    previousWidth.current = list.clientWidth;
    if (hasGlided && isFollowing.current) list.scrollTop = list.scrollHeight;
    if (isGoingToStart.current) anchors.current = [];
    // If the user has scrolled, the anchors have moved on the screen. They are forgotten, and new ones are measured
    // when the scrolling ends. If the browser has scrolled by itself to keep the reading position, the anchors are
    // still at the same place on the screen. They are kept, because no 'scrollend' event follows.
    else if (hasScrollAnchoring()) anchors.current = anchors.current.filter(isInPlace);
    else if (isMoved) anchors.current = findAnchors(list);
    const next = { isFarFromEnd: isFarFromEnd(position), isFarFromStart: isFarFromStart(position) };
    setIsFar((present) =>
      present.isFarFromEnd === next.isFarFromEnd && present.isFarFromStart === next.isFarFromStart ? present : next,
    );
  }, [restoreReadingPosition, setGlideTarget, setGoingToStart]);

  const goToEnd = useCallback(
    (behavior: ScrollBehavior = 'instant') => {
      isFollowing.current = true;
      isTurningBack.current ||= isGoingToStart.current;
      setGoingToStart(false);
      const list = scroller.current;
      if (!list) return;
      setGlideTarget(behavior === 'smooth' && !isAtEnd(list) ? list.scrollHeight - list.clientHeight : 0);
      list.scrollTo({ top: list.scrollHeight, behavior });
    },
    [setGlideTarget, setGoingToStart],
  );

  const goToStart = useCallback(
    (behavior: ScrollBehavior) => {
      const list = scroller.current;
      if (!list) return;
      isFollowing.current = false;
      isTurningBack.current = false;
      setGlideTarget(0);
      // A list that is already at its start doesn't move, so no scroll event would call `setGoingToStart(false)`.
      setGoingToStart(list.scrollTop > 0);
      anchors.current = [];
      previousTop.current = list.scrollTop;
      list.scrollTo({ top: 0, behavior });
    },
    [setGlideTarget, setGoingToStart],
  );

  const stopFollowingEnd = useCallback(() => {
    isFollowing.current = false;
  }, []);

  const showMessage = useCallback((id: string, behavior: ScrollBehavior) => {
    isFollowing.current = false;
    content.current?.querySelector(`[data-message-id="${id}"]`)?.scrollIntoView({ block: 'center', behavior });
  }, []);

  const showTallMessageFromStart = useCallback(() => {
    const list = scroller.current;
    const messages = content.current?.querySelectorAll('[data-message-id]');
    const top = messages?.[messages.length - 1]?.getBoundingClientRect().top;
    if (!list || top === undefined) return;
    const beginning = list.scrollTop + top - list.getBoundingClientRect().top;
    if (list.scrollHeight - beginning <= list.clientHeight) return;
    isFollowing.current = false;
    list.scrollTop = beginning;
  }, []);

  useLayoutEffect(() => {
    const list = scroller.current;
    if (!list || !content.current) return;
    // This callback runs between layout and paint, so the user never sees the list at a wrong position.
    const observer = new ResizeObserver(() => {
      if (!isFollowing.current) return restoreReadingPosition(list);
      if (glideTarget.current > 0) return;
      list.scrollTop = list.scrollHeight;
      // The next scroll event may come from the user, if the new width hasn't moved the list.
      if (list.clientWidth !== previousWidth.current) previousTop.current = list.scrollTop;
      previousWidth.current = list.clientWidth;
      if (hasScrollAnchoring()) return;
      previousTop.current = list.scrollTop;
      anchors.current = findAnchors(list);
    });
    observer.observe(list);
    observer.observe(content.current);
    // If the user scrolls, clicks or presses a key while the list scrolls by itself, they want to read where the list
    // is now.
    const stop = () => {
      setGlideTarget(0);
      isTurningBack.current = false;
      setGoingToStart(false);
    };
    // If the browser has scroll anchoring, `anchors` are used only when the list gets another width, as when a phone is
    // rotated. They are measured when the scrolling ends, because measuring them on every scroll event would slow the
    // scrolling down.
    const rest = () => {
      if (hasScrollAnchoring() && !isFollowing.current && !isGoingToStart.current) anchors.current = findAnchors(list);
    };
    list.addEventListener('scrollend', rest);
    for (const input of ['wheel', 'pointerdown', 'keydown']) list.addEventListener(input, stop, { passive: true });
    return () => observer.disconnect();
  }, [restoreReadingPosition, setGlideTarget, setGoingToStart]);

  // A list that follows its end is at its end. Measuring it would cause one more layout of the page.
  const isAtEndNow = useCallback(() => isFollowing.current || !scroller.current || isAtEnd(scroller.current), []);

  return {
    scroller,
    content,
    ...isFar,
    isAtEnd: isAtEndNow,
    goToEnd,
    goToStart,
    stopFollowingEnd,
    showMessage,
    showTallMessageFromStart,
    onScroll,
  };
}
