// Renders only the cards on the screen and a few around them, however many there are. Works in any scrolling element.
import {
  memo,
  type ReactNode,
  type RefObject,
  startTransition,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import styles from './WindowedCards.module.css';

/** A card and its place in the list. All lengths are in pixels. */
export interface PlacedCard<Item> {
  key: string;
  item: Item;
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The places of all cards, and the height of the whole list. */
export interface Placement<Item> {
  cards: readonly PlacedCard<Item>[];
  height: number;
}

/** The rendered area moves in steps of this height, not with every pixel, so that each step adds only a few cards. */
const STEP = 200;
/** Cards are also rendered this far above and below the screen. */
const MARGIN = 800;
/** The time that the style sheet takes to fade out a card. */
const LEAVE_MS = 300;

interface WindowedCardsProps<Item> {
  /** Decides where the cards are. Pass the same function until the cards must be arranged in another way. */
  place: (width: number) => Placement<Item>;
  label?: string;
  /**
   * Moves cards to new places without an animation. Set this while the user drags the edge of the content column, which
   * changes the width of the list.
   */
  isMovementInstant?: boolean;
  testId?: string;
  children: (item: Item) => ReactNode;
}

/** Shows a long list of cards, but renders only those on the screen and a few around them. */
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
      // Turns the animation off, because cards must not glide to their new places when only the list's width changes.
      // The effect below turns the animation on when `place` changes.
      if (current.clientWidth !== knownWidth) current.dataset.still = '';
      knownWidth = current.clientWidth;
      setWidth(knownWidth);
      follow(readTop());
    };

    const onScroll = ({ target }: Event) => {
      if (!(target as Node).contains(current)) return;
      // Cards that scroll into view must not fade in.
      if (!('still' in current.dataset)) current.dataset.still = '';
      const top = readTop();
      if (top === drawnTop.current) return;
      // During normal scrolling, React renders the next cards in pieces, so that scrolling stays smooth. After a jump
      // to a distant place, no cards are rendered there yet. React then renders them within the same frame, because the
      // user would see a gap otherwise.
      if (Math.abs(top - drawnTop.current) < MARGIN / 2) startTransition(() => follow(top));
      else flushSync(() => follow(top));
    };

    const observer = new ResizeObserver(onResize);
    observer.observe(current);
    // The scrolling element is unknown, but each scroll event passes through the document in the capture phase.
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
  useFocusOnNextCard(list, placement, focusedKey);

  const wasDrawn = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new width must not turn the animation on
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

/**
 * Scrolling doesn't render a card again. That happens only when the parent of the list is rendered again, or when the
 * cards are arranged in another way.
 */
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

/** Returns the cards that were on the screen and have left the list, while they fade out. */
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

/** When the card with the focus leaves the list, the next card gets the focus. Otherwise the page would get it. */
function useFocusOnNextCard<Item>(
  list: RefObject<HTMLElement | null>,
  { cards }: Placement<Item>,
  focusedKey: string | null,
): void {
  const shown = useRef(cards);

  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = cards;
    const keys = new Set(cards.map(({ key }) => key));
    if (focusedKey === null || keys.has(focusedKey) || document.activeElement !== document.body) return;
    const following = before.slice(before.findIndex(({ key }) => key === focusedKey));
    const next = following.find(({ key }) => keys.has(key)) ?? cards.at(-1);
    const card = next && list.current?.querySelector(`[data-card="${next.key}"]`);
    card?.querySelector('button')?.focus({ preventScroll: true });
  }, [list, cards, focusedKey]);
}
