// The field for the documents and web pages on which an assistant bases its answers.
import { type ChangeEvent, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { safeHref } from '~/foundation/format/safeHref';
import { truncateText } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { takeUncopiedFiles } from '~/foundation/ui/chosenFiles';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { useFocusFallback } from '~/foundation/ui/controls/restoreFocus';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { AttachIcon } from '~/foundation/ui/icons/AttachIcon';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { GlobeIcon } from '~/foundation/ui/icons/GlobeIcon';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import { isComposing } from '~/foundation/ui/sendKey';
import { findWebPageAddress } from '~/messages/answer/linkFinder';
import { Spinner } from '~/messages/Spinner';
import { TooltipHint } from './Hint';
import styles from './SourcesField.module.css';
import type { Source, SourceList } from './sourceList';

/** Shows the documents and web pages of an assistant, and lets the user add and remove them. */
export function SourcesField({ list }: { list: SourceList }) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  // The typed address is kept in the list's store and not in `PageField`, so removing that
  // component doesn't discard the text by itself.
  const { sources, typedPage, isPageFieldOpen } = useStore(list.store);
  // The ref goes to the link button, which stays on the page while source rows and the page field
  // come and go, so it can take the focus when the element that had it is removed.
  const linkButton = useFocusFallback(sources, isPageFieldOpen);

  // `takeUncopiedFiles` gets the input element itself, not its `files`, and only the files that it
  // returns reach the list.
  const addChosen = ({ currentTarget }: ChangeEvent<HTMLInputElement>) =>
    list.addFiles(takeUncopiedFiles(currentTarget));

  return (
    <fieldset className={styles.field}>
      <div className={styles.head}>
        <TooltipHint text={t('chat:assistant_files_description')} />
        <legend>{t('chat:assistant_sources')}</legend>
        <label className={styles.action}>
          <input type="file" multiple data-test-id="assistant_files" onChange={addChosen} />
          {t(isNarrow ? 'chat:file' : 'chat:add_file')}
          <AttachIcon size="18px" color="currentColor" />
        </label>
        <button
          ref={linkButton}
          type="button"
          className={styles.action}
          aria-expanded={isPageFieldOpen}
          data-test-id="assistant_add_link"
          onClick={() => list.openPageField(!isPageFieldOpen)}
        >
          {t(isNarrow ? 'common:link' : 'chat:add_link')}
          <LineIcon viewBox="0 0 24 24" stroke={1.5} size="18px" color="currentColor">
            <path d="M10 14a4 4 0 0 0 5.7 0l3.1-3.1a4 4 0 0 0-5.7-5.7L12 6.3M14 10a4 4 0 0 0-5.7 0l-3.1 3.1a4 4 0 0 0 5.7 5.7l1.1-1.1" />
          </LineIcon>
        </button>
      </div>
      {isPageFieldOpen && <PageField list={list} text={typedPage} />}
      {sources.length > 0 && (
        <ul className={styles.list}>
          {sources.map((source) => (
            <SourceRow key={source.key} source={source} list={list} />
          ))}
        </ul>
      )}
    </fieldset>
  );
}

/**
 * Exists only while the page field is open, so its effects start with each opening and are cleaned
 * up at each closing. The text belongs to the list; this component only reports typing to it.
 */
function PageField({ list, text }: { list: SourceList; text: string }) {
  const { t } = useLanguage();
  const area = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement>(null);
  // Must stay before the effect below. React can run both while the click that opened the field is
  // still on its way to the document, so the new listener may receive that same click. The focus
  // is then already inside the area, and the field stays open.
  useEffect(() => field.current?.focus(), []);

  useEffect(() => {
    // Not on the press: the form would become shorter, and the pressed button would move away from the pointer.
    const closeOutside = () => {
      // Selecting the text with the mouse can end beside the field, but leaves the focus in the field.
      if (!area.current?.contains(document.activeElement)) list.openPageField(false);
    };
    // On the document, so that a click anywhere on the page is noticed. The test looks at where
    // the focus is after the click, not at what was clicked.
    document.addEventListener('click', closeOutside);
    // Without this, each opening would leave a listener behind that goes on closing the page field
    // after later clicks.
    return () => document.removeEventListener('click', closeOutside);
  }, [list]);

  // The button is disabled until the text contains a web page address, but Enter calls
  // `addTypedPage` with any text, so that method has to cope with incomplete input. It is also
  // passed to `onClick` without its object, so it must not depend on `this`.
  return (
    <div ref={area} className={styles.page}>
      <AppInput
        ref={field}
        type="url"
        className={styles.address}
        placeholder="https://"
        aria-label={t('common:link')}
        data-test-id="assistant_link"
        value={text}
        onChange={({ target }) => list.typePage(target.value)}
        onKeyDown={(event) => {
          // While an input method is composing text, Enter confirms the composition and must not
          // add the page.
          if (event.key !== 'Enter' || isComposing(event)) return;
          // Otherwise Enter in this input could submit the form around it.
          event.preventDefault();
          list.addTypedPage();
        }}
      />
      <IconButton
        size={40}
        className={styles.confirm}
        label={t('chat:add_link')}
        disabled={!findWebPageAddress(text)}
        data-test-id="assistant_link_confirm"
        onClick={list.addTypedPage}
      >
        <CheckmarkIcon size="20px" color="currentColor" />
      </IconButton>
    </div>
  );
}

/**
 * A source with a `url` is treated as a web page, any other as a document. While it loads, a
 * spinner replaces the buttons, so the user can neither reload nor remove it until loading ends.
 */
function SourceRow({ source, list }: { source: Source; list: SourceList }) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  const { name, url, fileUrl, isLoading } = source;
  // A page links to its own address, a document to its file. Without a usable address, the name is
  // shown as plain text.
  const href = safeHref(url ?? fileUrl);
  // Built once, because the same icon and text go either into the link or into the plain element.
  // Long text is cut earlier on narrow screens: a file name at 25 instead of 50.
  const content = (
    <>
      {url ? (
        <GlobeIcon size="18px" iconColor="currentColor" />
      ) : (
        <LineIcon viewBox="0 0 24 24" stroke={1.5} size="18px" color="currentColor">
          <path d="M13.5 3.5H7A1.5 1.5 0 0 0 5.5 5v14A1.5 1.5 0 0 0 7 20.5h10a1.5 1.5 0 0 0 1.5-1.5V8.5l-5-5ZM13.5 3.5v5h5" />
        </LineIcon>
      )}
      <span>{url ? truncateText(url, isNarrow ? 30 : 45) : truncateText(name, isNarrow ? 25 : 50)}</span>
    </>
  );

  // `data-loading` becomes undefined rather than false, because React would write "false" into the
  // attribute, and a style rule that tests only for its presence would still match. Reloading
  // calls `addPage` with an address that is already in the list.
  return (
    <li className={styles.source} data-loading={isLoading || undefined}>
      {href ? (
        <TouchTooltip label={t(url ? 'chat:open_site' : 'chat:open_file')} opensByTap={false}>
          <a className={styles.name} href={href} target="_blank" rel="noopener noreferrer">
            {content}
          </a>
        </TouchTooltip>
      ) : (
        <span className={styles.name}>{content}</span>
      )}
      {isLoading ? (
        <span className={styles.tool} role="status" aria-label={t('common:loading')}>
          <Spinner />
        </span>
      ) : (
        <>
          {url && (
            <IconButton
              size={36}
              className={styles.tool}
              label={`${t('common:reload')}: ${url}`}
              title={t('common:reload')}
              onClick={() => list.addPage(url)}
            >
              <RefreshIcon size="18px" color="currentColor" />
            </IconButton>
          )}
          <IconButton
            size={36}
            className={styles.tool}
            label={`${t('common:delete')}: ${url ?? name}`}
            title={t('common:delete')}
            onClick={() => list.remove(source)}
          >
            <TrashIcon size="18px" color="currentColor" />
          </IconButton>
        </>
      )}
    </li>
  );
}
