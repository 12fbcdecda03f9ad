// Keeps a list at its end while that grows, until the user scrolls away.
import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { type Anchor, findAnchors, isInPlace, measureAnchor, measureShiftAfterResize } from './scrollAnchors';
import { followsEnd, isAtEnd, isFarFromEnd, isFarFromStart } from './scrollPosition';

/**
 * Most browsers hold what is being read in place when something above it changes its height; for the others we do. When a
 * phone is turned none can be relied upon: they give up as soon as what they hold on to gets another style.
 */
const hasScrollAnchoring = () => CSS.supports('overflow-anchor', 'auto');

interface ListScrollControls {
  scroller: RefObject<HTMLDivElement | null>;
  content: RefObject<HTMLDivElement | null>;
  isFarFromEnd: boolean;
  isFarFromStart: boolean;
  isAtEnd: () => boolean;
  /** Goes to the end and follows it from now on. */
  goToEnd: (behavior?: ScrollBehavior) => void;
  /** Lets go of the end, for what must not move the list. */
  stopFollowingEnd: () => void;
  /** Arrives there, whatever is drawn or grows meanwhile. */
  goToStart: (behavior: ScrollBehavior) => void;
  /** For a last message that has come as a whole: one that is taller than the list is read from its beginning. */
  showTallMessageFromStart: () => void;
  onScroll: () => void;
}

export function useFollowEndOfList(beginsAtEnd = true): ListScrollControls {
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  // `isFollowing` and `isGoingToStart` are never both true; while neither is, what the user reads is held in place. On the
  // way to the start there are no `anchors`. `isTurningBack` is set only where `goToEnd` interrupts the way to the start; it
  // may outlast `isFollowing`, and says nothing without it.
  const isFollowing = useRef(beginsAtEnd);
  const isGoingToStart = useRef(false);
  /** Sent to the end on the way to the start, the list may still move up for a moment: that is no move of the user's. */
  const isTurningBack = useRef(false);
  const previousTop = useRef(0);
  const anchors = useRef<Anchor[]>([]);
  const [isFar, setIsFar] = useState({ isFarFromEnd: false, isFarFromStart: false });

  /** What follows the end or holds what is read in place, the browser itself included, would end the way to the start. */
  const markWayToStart = useCallback((isGoing: boolean) => {
    if (isGoingToStart.current === isGoing) return;
    isGoingToStart.current = isGoing;
    scroller.current?.style.setProperty('overflow-anchor', isGoing ? 'none' : '');
  }, []);

  /** Puts what is read at the upper edge back where it was, less what the user has scrolled. */
  const restoreReadingPosition = useCallback((list: Element) => {
    anchors.current = anchors.current.filter(({ element }) => element.isConnected);
    const [anchor] = anchors.current;
    const isTurned = anchor && anchor.listWidth !== list.clientWidth;
    // An answer may have grown below the line that is read.
    if (!isTurned) for (const held of anchors.current) held.height = held.element.getBoundingClientRect().height;
    // A list out of sight has no width, and keeps its place by itself.
    if (!anchor || list.clientWidth === 0 || (!isTurned && hasScrollAnchoring())) return;
    // A list that has become shorter was moved by the browser, not by the user.
    const isCut = previousTop.current > list.scrollHeight - list.clientHeight;
    const scrolled = isCut ? 0 : list.scrollTop - previousTop.current;
    const newTop = anchor.element.getBoundingClientRect().top;
    const shift = isTurned ? measureShiftAfterResize(anchor, list) : newTop - (anchor.top - scrolled);
    if (Math.abs(shift) < 1 && !isTurned) return;
    list.scrollTop += shift;
    anchors.current = anchors.current.map(({ element }) => measureAnchor(element, list));
    previousTop.current = list.scrollTop;
  }, []);

  const onScroll = useCallback(() => {
    const list = scroller.current;
    if (!list) return;
    const isMoved = list.scrollTop !== previousTop.current;
    // What has grown since the last frame is still to be made up for.
    restoreReadingPosition(list);
    const { scrollTop, scrollHeight, clientHeight } = list;
    const position = { scrollTop, scrollHeight, clientHeight };
    if (scrollTop <= 0 || scrollTop > previousTop.current) markWayToStart(false);
    if (scrollTop > previousTop.current || isAtEnd(position)) isTurningBack.current = false;
    const leftTop = isTurningBack.current ? scrollTop : previousTop.current;
    isFollowing.current = !isGoingToStart.current && followsEnd(isFollowing.current, leftTop, position);
    previousTop.current = scrollTop;
    if (isGoingToStart.current) anchors.current = [];
    // Where the browser has only held what is read in place, that is still there, and no end of a scroll will be told.
    else if (hasScrollAnchoring()) anchors.current = anchors.current.filter(isInPlace);
    else if (isMoved) anchors.current = findAnchors(list);
    const next = { isFarFromEnd: isFarFromEnd(position), isFarFromStart: isFarFromStart(position) };
    setIsFar((present) =>
      present.isFarFromEnd === next.isFarFromEnd && present.isFarFromStart === next.isFarFromStart ? present : next,
    );
  }, [restoreReadingPosition, markWayToStart]);

  const goToEnd = useCallback(
    (behavior: ScrollBehavior = 'instant') => {
      isFollowing.current = true;
      isTurningBack.current ||= isGoingToStart.current;
      markWayToStart(false);
      scroller.current?.scrollTo({ top: scroller.current.scrollHeight, behavior });
    },
    [markWayToStart],
  );

  const goToStart = useCallback(
    (behavior: ScrollBehavior) => {
      const list = scroller.current;
      if (!list) return;
      isFollowing.current = false;
      isTurningBack.current = false;
      // At the start already, the list doesn't move, and nothing would end the way.
      markWayToStart(list.scrollTop > 0);
      anchors.current = [];
      previousTop.current = list.scrollTop;
      list.scrollTo({ top: 0, behavior });
    },
    [markWayToStart],
  );

  const stopFollowingEnd = useCallback(() => {
    isFollowing.current = false;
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
    // Called after the layout and before the painting: one read, one write, and no frame shows another place.
    const observer = new ResizeObserver(() => {
      if (!isFollowing.current) return restoreReadingPosition(list);
      list.scrollTop = list.scrollHeight;
      if (hasScrollAnchoring()) return;
      previousTop.current = list.scrollTop;
      anchors.current = findAnchors(list);
    });
    observer.observe(list);
    observer.observe(content.current);
    // Whoever stops on the way reads there.
    const stop = () => {
      isTurningBack.current = false;
      markWayToStart(false);
    };
    // Needed only when the phone is turned: measured at each step, it would slow the scrolling down.
    const rest = () => {
      if (hasScrollAnchoring() && !isFollowing.current && !isGoingToStart.current) anchors.current = findAnchors(list);
    };
    list.addEventListener('scrollend', rest);
    for (const input of ['wheel', 'pointerdown', 'keydown']) list.addEventListener(input, stop, { passive: true });
    return () => observer.disconnect();
  }, [restoreReadingPosition, markWayToStart]);

  // A list that follows its end needs no measuring, which would lay the page out once more.
  const isAtEndNow = useCallback(() => isFollowing.current || !scroller.current || isAtEnd(scroller.current), []);

  return {
    scroller,
    content,
    ...isFar,
    isAtEnd: isAtEndNow,
    goToEnd,
    goToStart,
    stopFollowingEnd: stopFollowingEnd,
    showTallMessageFromStart: showTallMessageFromStart,
    onScroll,
  };
}
