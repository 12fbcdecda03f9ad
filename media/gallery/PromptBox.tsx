/*
 * Renders a gallery item's prompt, cut to a preview length until local state says that the user
 * has expanded it. The screen shows the raw prompt with its addresses left in, whereas the copied
 * text comes from the callback given to `useCopy`, which may rewrite a picture's prompt through
 * `parseGalleryPrompt`. Each button appears only when it has something to act on.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import { parseGalleryPrompt } from '../galleryPrompt';
import styles from './PromptBox.module.css';

/** How many characters are shown until the user expands the prompt. */
const PROMPT_PREVIEW_LENGTH = 180;
const PROMPT_PREVIEW_LENGTH_SHORT = 90;

interface PromptBoxProps {
  prompt: string;
  modelLabel: string;
  isFilm: boolean;
  /** Shows the pictures from which the item was made. */
  onShowSources?: () => void;
}

/** Shows the prompt of a picture or film, with buttons that expand and copy it. */
export function PromptBox({ prompt, modelLabel, isFilm, onShowSources }: PromptBoxProps) {
  const { t } = useLanguage();
  // The same number cuts the text and decides about the expand button: a picture's prompt of 90
  // characters is whole and has no button, and one of 91 lacks its last character until expanded.
  const limit = isFilm ? PROMPT_PREVIEW_LENGTH : PROMPT_PREVIEW_LENGTH_SHORT;
  const [isExpanded, setIsExpanded] = useState(false);
  const { isCopied, copy } = useCopy(() => {
    // In a picture's prompt, the label stands in for the addresses: an address followed by "a red
    // fox" is copied as the label, a space and "a red fox". Films' prompts, and those without
    // usable links, are copied unchanged.
    const { links, description } = parseGalleryPrompt(prompt);
    return links.length > 0 && !isFilm ? `${t('image:original')} ${description}` : prompt;
  });

  return (
    <div className={styles.box}>
      <p>
        {onShowSources && (
          <button type="button" className={styles.word} onClick={onShowSources}>
            {t('image:original')}
          </button>
        )}
        {isExpanded ? prompt : prompt.slice(0, limit)}
      </p>
      <div className={styles.foot}>
        {prompt.length > limit && (
          <button type="button" className={styles.word} onClick={() => setIsExpanded(!isExpanded)}>
            {t(isExpanded ? 'chat:collapse' : 'chat:expand')}
          </button>
        )}
        {modelLabel && <small>{modelLabel}</small>}
      </div>
      {prompt && (
        <IconButton
          size={32}
          className={styles.copy}
          label={t('chat:copy')}
          title={t(isCopied ? 'common:copy_success' : 'chat:copy')}
          onClick={copy}
        >
          {isCopied ? (
            <CheckmarkIcon size="16px" color="currentColor" />
          ) : (
            <CopyIcon size="16px" color="currentColor" />
          )}
        </IconButton>
      )}
    </div>
  );
}
