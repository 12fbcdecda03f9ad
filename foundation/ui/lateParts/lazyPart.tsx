// Parts of a page that load later, in place of React's `lazy`: each is the default export of its file. Code that doesn't
// arrive is no crash: the part says so where it would stand and can be tried again. A fault in the code itself still is one.
import { type ComponentType, lazy, Suspense, useEffect, useRef, useState } from 'react';
import { create } from 'zustand';
import { MissingCode } from '~/foundation/http/codeFiles';
import { DialogLoadingNotice } from './DialogLoadingNotice';
import styles from './MissingOffer.module.css';
import { offerRetry } from './missingParts';
import { RetryOffer } from './RetryOffer';

interface MissingProps {
  isGone: boolean;
  onRepeat: () => void;
  /** The part's own. */
  props: OverlayProps;
}

/** What a dialog's opener hands in. Parts without it are always meant to be there. */
interface OverlayProps {
  isOpen?: boolean;
  onClose?: () => void;
}

type Load<Content> = () => Promise<{ default: Content }>;

function lazyWithRetry<Content extends Part>(load: Load<Content>, Missing: ComponentType<MissingProps>): Content {
  function begin(): Part {
    const Attempt: Part = lazy<Part>(() =>
      load().catch((failure) => {
        if (!(failure instanceof MissingCode)) throw failure;
        // From now on: the network may be back before the failure is drawn.
        window.addEventListener('online', repeat);
        return { default: (props) => <Missing isGone={failure.isGone} onRepeat={repeat} props={props} /> };
      }),
    );
    /** Whoever asks second finds the next attempt under way. */
    function repeat() {
      window.removeEventListener('online', repeat);
      if (tries.getState().Current === Attempt) tries.setState({ Current: begin() });
    }
    return Attempt;
  }
  const tries = create(() => ({ Current: begin() }));

  const LazyPart: Part = (props) => {
    const { Current } = tries();
    return <Current {...props} />;
  };
  return LazyPart as Content;
}

// biome-ignore lint/suspicious/noExplicitAny: any props will do; the part keeps its own.
type Part = ComponentType<any>;

/** For what has a place on the page. */
export const lazyPart = <Content extends Part>(load: Load<Content>): Content => lazyWithRetry(load, MissingPanel);

/**
 * For what takes no room. Its code comes when it is first open; from then on it stays, so that it can close in peace.
 * Until then there is the sign, if any.
 */
export function lazyOverlay<Content extends Part>(load: Load<Content>, Sign: Part = () => null): Content {
  const Late = lazyWithRetry<Part>(load, MissingOverlay);
  const overlay: Part = (props) => <Overlay Content={Late} Sign={Sign} props={props} />;
  return overlay as Content;
}

function Overlay({ Content, Sign, props }: { Content: Part; Sign: Part; props: OverlayProps }) {
  const { isOpen = true } = props;
  const [wasOpened, setWasOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setWasOpened(true);
  if (!wasOpened) return null;
  return (
    <Suspense fallback={isOpen && <Sign onGiveUp={props.onClose} />}>
      <Content {...props} />
    </Suspense>
  );
}

/** For dialogs that the user opens. */
export const lazyDialog = <Content extends Part>(load: Load<Content>): Content =>
  lazyOverlay(load, DialogLoadingNotice);

/** For what nobody misses. It only tries again by itself. */
export const lazyOptional = <Content extends Part>(load: Load<Content>): Content => lazyWithRetry(load, () => null);

function MissingPanel({ isGone, onRepeat }: MissingProps) {
  return (
    <div role="alert" className={styles.panel}>
      <RetryOffer isGone={isGone} onRepeat={onRepeat} />
    </div>
  );
}

function MissingOverlay({ isGone, onRepeat, props }: MissingProps): null {
  const { isOpen = true } = props;
  const latest = useRef(props);
  latest.current = props;
  const wasClosed = useRef(false);

  useEffect(() => {
    if (!isOpen) {
      wasClosed.current = true;
      return;
    }
    if (wasClosed.current) onRepeat();
    else return offerRetry({ isGone, repeat: onRepeat, giveUp: () => latest.current.onClose?.() });
  }, [isOpen, isGone, onRepeat]);

  // An opening that mounts it anew begins with a new attempt.
  useEffect(() => onRepeat, [onRepeat]);

  return null;
}
