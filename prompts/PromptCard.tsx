/*
 * Draws a prompt as a card. Its large button picks the prompt or, if it is already the current
 * one, passes null to take it off. Smaller buttons copy, delete and unfold it. The face shows the
 * text that suits the reader's language, while copying takes the original `text`. The list decides
 * through props whether the card is current or unfolded, but the card reads the state of deletions
 * from the prompt store, so a deletion started on one card also affects the others.
 */
import { Loader } from '@mantine/core';
import { lookUp } from '~/foundation/format/lookUp';
import { textKeyFromService } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import { FoldIcon } from './FoldIcon';
import styles from './PromptCard.module.css';
import { CUSTOM_CATEGORY, cardTextOf } from './promptRules';
import { promptStore } from './promptStore';
import type { Prompt } from './types';

/** Texts with fewer characters fit into a folded card, so their cards have no button for unfolding. */
const FOLDABLE_FROM = 110;

/** The colour of each category's badge. The badges of other categories are grey. */
const COLOURS: Partial<Record<string, string>> = {
  custom: 'cyan',
  job: 'green',
  coding: 'yellow',
  content: 'teal',
  food: 'orange',
  foreign_languages: 'orange',
  art: 'orange',
  education: 'blue',
  sport: 'pink',
  travel: 'purple',
  health: 'red',
  game: 'cyan',
  humor: 'yellow',
  psychology: 'teal',
};

interface PromptCardProps {
  prompt: Prompt;
  isCurrent: boolean;
  isUnfolded: boolean;
  onToggle: () => void;
  onPick: (prompt: Prompt | null) => void;
  onDelete: (id: number) => void;
}

/** Shows one saved prompt in the list, with its buttons. */
export function PromptCard({ prompt, isCurrent, isUnfolded, onToggle, onPick, onDelete }: PromptCardProps) {
  const { t, currentLang } = useLanguage();
  const { isCopied, copy } = useCopy(() => prompt.text);
  // The id of the prompt that is being deleted, or null. Its own card shows a loader in place of
  // the bin, and the delete buttons of all cards are disabled until it is null again, so the user
  // can't start a second deletion meanwhile.
  const deletingId = promptStore((state) => state.deletingId);
  // True for a moment after a refresh has moved the cards, so that a click meant for one prompt
  // doesn't delete its neighbour.
  const isDeletionBlocked = promptStore((state) => state.isDeletionBlocked);
  // A prompt that comes without a category is treated as the user's own: it gets the badge of that
  // category and, unless it is common, a delete button.
  const { id, category = CUSTOM_CATEGORY } = prompt;
  // Names what a click will do, not the state that the card is in.
  const foldLabel = t(isUnfolded ? 'chat:collapse' : 'chat:expand');

  // `|| undefined` makes React leave the attribute out when the value is false, so styles can test
  // whether it is there.
  return (
    <li className={styles.card} data-current={isCurrent || undefined} data-unfolded={isUnfolded || undefined}>
      <button
        type="button"
        className={styles.face}
        aria-pressed={isCurrent}
        data-test-id={`prompt_${id}`}
        onClick={() => onPick(isCurrent ? null : prompt)}
      >
        <span className={styles.badge} data-colour={lookUp(COLOURS, category)}>
          {t(textKeyFromService(`chat:${category}`))}
        </span>
        <span className={styles.text}>{cardTextOf(prompt, currentLang)}</span>
      </button>
      <span className={styles.controls}>
        <IconButton size={36} label={t('chat:copy')} onClick={copy}>
          {isCopied ? (
            <CheckmarkIcon size="18px" color="currentColor" />
          ) : (
            <CopyIcon size="18px" color="currentColor" />
          )}
        </IconButton>
        {category === CUSTOM_CATEGORY && !prompt.isCommon && (
          <IconButton
            size={36}
            label={t('common:delete')}
            disabled={deletingId !== null || isDeletionBlocked}
            data-test-id={`prompt_delete_${id}`}
            onClick={() => onDelete(id)}
          >
            {deletingId === id ? (
              <Loader size="sm" color="currentColor" />
            ) : (
              <TrashIcon size="18px" color="currentColor" />
            )}
          </IconButton>
        )}
      </span>
      {prompt.text.length >= FOLDABLE_FROM && (
        <IconButton size={32} className={styles.fold} label={foldLabel} aria-expanded={isUnfolded} onClick={onToggle}>
          <FoldIcon isUnfolded={isUnfolded} size="16px" />
        </IconButton>
      )}
    </li>
  );
}
