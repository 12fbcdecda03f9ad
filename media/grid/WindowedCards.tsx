// Draws the cards on screen and a few around them, however many there are. Whoever scrolls them needn't be known.
import { memo, type ReactNode, startTransition, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import styles from './WindowedCards.module.css';

/** All lengths in pixels. */
export interface PlacedCard<Item> {
  key: string;
  item: Item;
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface Placement<Item> {
  cards: readonly PlacedCard<Item>[];
  height: number;
}

/** The window moves on by so much, not with every pixel: each step brings only a few new cards. */
const STEP = 200;
/** Drawn above and below the screen. */
const MARGIN = 800;
/** As long as the style sheet takes to fade a card out. */
const LEAVE_MS = 300;

interface WindowedCardsProps<Item> {
  /** Hand in the same function until another arrangement is wanted. */
  place: (width: number) => Placement<Item>;
  label?: string;
  /** Cards jump to their new places, as they must while their width changes. */
  isMovementInstant?: boolean;
  testId?: string;
  children: (item: Item) => ReactNode;
}

export function WindowedCards<Item>({
  place,
  label,
  isMovementInstant = false,
  testId,
  children,
}: WindowedCardsProps<Item>) {
  const list = useRef<HTMLUListElement>(null);
  const [width, setWidth] = useState(0);
  const [screen, setScreen] = useState({ top: 0, height: 0 });
  const [focusedKey, setFocusedKey] = useState<string | null>(null);
  const placement = useMemo(() => place(width), [place, width]);

  const drawnTop = useRef(0);
  useLayoutEffect(() => {
    drawnTop.current = screen.top;
  }, [screen]);

  useLayoutEffect(() => {
    const { current } = list;
    if (!current) return;

    const readTop = () => Math.floor(-current.getBoundingClientRect().top / STEP) * STEP;
    const follow = (top: number) => {
      const height = window.innerHeight + STEP;
      setScreen((present) => (present.top === top && present.height === height ? present : { top, height }));
    };

    let knownWidth = -1;
    const onResize = () => {
      // Cards that only change their width with the page don't glide.
      if (current.clientWidth !== knownWidth) current.dataset.still = '';
      knownWidth = current.clientWidth;
      setWidth(knownWidth);
      follow(readTop());
    };

    const onScroll = ({ target }: Event) => {
      if (!(target as Node).contains(current)) return;
      // Cards that only come into sight don't fade in.
      if (!('still' in current.dataset)) current.dataset.still = '';
      const top = readTop();
      if (top === drawnTop.current) return;
      // What a wheel brings near is drawn in pieces beside the scrolling. After a jump nothing is there yet: then it is
      // drawn in the same frame, so that no gap ever shows.
      if (Math.abs(top - drawnTop.current) < MARGIN / 2) startTransition(() => follow(top));
      else flushSync(() => follow(top));
    };

    const observer = new ResizeObserver(onResize);
    observer.observe(current);
    // Whatever scrolls, its event passes through the document on the way down.
    document.addEventListener('scroll', onScroll, { capture: true, passive: true });
    onResize();
    return () => {
      observer.disconnect();
      document.removeEventListener('scroll', onScroll, { capture: true });
    };
  }, []);

  const isOnScreen = ({ top, height }: PlacedCard<Item>) =>
    top + height > screen.top - MARGIN && top < screen.top + screen.height + MARGIN;
  const drawn = placement.cards.filter((card) => card.key === focusedKey || isOnScreen(card));
  const leaving = useFadingCards(placement, drawn);

  const wasDrawn = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another arrangement is what may move
  useLayoutEffect(() => {
    if (list.current && wasDrawn.current && !isMovementInstant) delete list.current.dataset.still;
    wasDrawn.current = width > 0;
  }, [place, isMovementInstant]);

  return (
    <ul
      ref={list}
      className={styles.list}
      data-still=""
      data-test-id={testId}
      aria-label={label}
      style={{ height: placement.height }}
      onFocus={({ target }) => setFocusedKey(target.closest<HTMLElement>('[data-card]')?.dataset.card ?? null)}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) setFocusedKey(null);
      }}
    >
      {drawn.map((card) => (
        <Card key={card.key} card={card} draw={children} />
      ))}
      {leaving.map((card) => (
        <Card key={`leaving ${card.key}`} card={card} draw={children} isLeaving />
      ))}
    </ul>
  );
}

interface CardProps<Item> {
  card: PlacedCard<Item>;
  draw: (item: Item) => ReactNode;
  isLeaving?: boolean;
}

/** Drawn again only when the list's owner is: scrolling alone changes no card. */
const Card = memo(function Card<Item>({ card, draw, isLeaving }: CardProps<Item>) {
  const { key, left, top, width, height } = card;
  return (
    <li
      data-card={isLeaving ? undefined : key}
      data-leaving={isLeaving}
      inert={isLeaving}
      className={styles.card}
      style={{ width, height, translate: `${left}px ${top}px` }}
    >
      {draw(card.item)}
    </li>
  );
}) as <Item>(props: CardProps<Item>) => ReactNode;

/** Cards that were on screen and are gone from the list, for as long as they fade. */
function useFadingCards<Item>(placement: Placement<Item>, drawn: PlacedCard<Item>[]): PlacedCard<Item>[] {
  const shown = useRef({ placement, drawn });
  const [leaving, setLeaving] = useState<PlacedCard<Item>[]>([]);

  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { placement, drawn };
    if (before.placement === placement) return;
    const present = new Set(placement.cards.map(({ key }) => key));
    const gone = before.drawn.filter(({ key }) => !present.has(key));
    if (gone.length > 0) setLeaving(gone);
  });

  useEffect(() => {
    if (leaving.length === 0) return;
    const timer = setTimeout(() => setLeaving([]), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [leaving]);

  return leaving;
}
