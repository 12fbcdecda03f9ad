// Loads components later, like React's `lazy`. Each component must be the default export of its file. If the code can't
// load, the page doesn't crash: the user sees a message and can retry. An error in the code itself still crashes.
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
  /** The props of the component that hasn't loaded. */
  props: OverlayProps;
}

/** The props that this file reads from a dialog. A component without the prop `isOpen` counts as open. */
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
        // Loads the code again when the device is online. That may happen before React shows the failure, so this
        // listener is added now.
        window.addEventListener('online', repeat);
        return { default: (props) => <Missing isGone={failure.isGone} onRepeat={repeat} props={props} /> };
      }),
    );
    /** Loads the code again. A second call does nothing, because the next attempt has begun already. */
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

// biome-ignore lint/suspicious/noExplicitAny: accepts components with any props.
type Part = ComponentType<any>;

/** Loads a component when it is first shown. If the code can't load, a message appears in the component's place. */
export const lazyPart = <Content extends Part>(load: Load<Content>): Content => lazyWithRetry(load, MissingPanel);

/**
 * Loads a component that lies over the page, such as a dialog, when it is first opened. After that the component stays
 * mounted, so that it can close with an animation. `LoadingNotice` is shown while the code is loading.
 */
export function lazyOverlay<Content extends Part>(load: Load<Content>, LoadingNotice: Part = () => null): Content {
  const Late = lazyWithRetry<Part>(load, MissingOverlay);
  const overlay: Part = (props) => <Overlay Content={Late} Sign={LoadingNotice} props={props} />;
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

/** Loads a dialog that the user opens, and shows a notice meanwhile. */
export const lazyDialog = <Content extends Part>(load: Load<Content>): Content =>
  lazyOverlay(load, DialogLoadingNotice);

/**
 * Loads a component that the user can do without. If the code can't load, there is no message, only automatic retries.
 */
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

  // Calls `onRepeat` on unmounting, so that the dialog's code loads again the next time the dialog opens.
  useEffect(() => onRepeat, [onRepeat]);

  return null;
}
