/*
 * Renders the price of the next message, followed by a button that explains it and a button that
 * hides it. `ComposerHints` loads this component lazily and mounts it only while the hint is shown
 * and the length coefficient is above 1, so neither condition is checked here.
 */
import { Loader } from '@mantine/core';
import { useLanguage } from '~/foundation/shell/language';
import { useAnnouncement } from '~/foundation/ui/announcements';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { InfoIcon } from '~/foundation/ui/icons/InfoIcon';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { CostHint } from '../chatViewProps';
import styles from './Composer.module.css';

/** Shows how many requests the next message costs, if the length of the conversation has raised this price. */
export default function ComposerCost({ id, calculation, isLoading, onHide }: CostHint & { id: string }) {
  const { t } = useLanguage();
  // `ComposerHints` mounts this only when a calculation exists, so the 0 merely covers the
  // optional type.
  const cost = t('chat:requests', { requestsDecrease: calculation?.decreasedRequestCount ?? 0 });
  useAnnouncement(cost);

  // The toast comes from the shared `toasts` module, so it doesn't depend on this component, which
  // goes away once `isShown` turns false.
  const hide = () => {
    onHide();
    toasts.successToast(t('common:context_length_enabled_settings'));
  };

  // React would write `data-loading="false"` for false, so `undefined` is used to leave the
  // attribute out.
  return (
    <>
      <span id={id} className={styles.price} data-loading={isLoading || undefined}>
        {cost}
        {isLoading && <Loader size={14} color="var(--inputColor)" />}
      </span>
      <TouchTooltip label={t('chat:requests_tooltip')} multiline w={280}>
        <button type="button" className={styles.costInfo} aria-label={t('chat:requests_tooltip')}>
          <InfoIcon size="14px" color="currentColor" />
        </button>
      </TouchTooltip>
      <TouchTooltip label={t('chat:hide_context_length_warning')}>
        <button
          type="button"
          className={styles.hideCost}
          aria-label={t('chat:hide_context_length_warning')}
          onClick={hide}
        >
          <CloseIcon size="12px" color="currentColor" />
        </button>
      </TouchTooltip>
    </>
  );
}
