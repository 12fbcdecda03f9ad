import { memo, use, useEffect, useRef } from 'react';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { CheckSquircleIcon } from '~/foundation/ui/icons/CheckSquircleIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import { AnswerFactsContext } from '../answerContext';
import { makeFocusableIfScrollable } from '../makeFocusableIfScrollable';
import styles from './CodeBlock.module.css';
import { removeDirectionMarks } from './codeBlocks';
import { splitCodeIntoChunks } from './codeChunks';
import { useCodeColors } from './useCodeColors';
import { type CodeRun, useCodeRun } from './useCodeRun';

/** Stands below code that is still arriving. */
const TO_BE_CONTINUED_TEXT = 'to be continued...';

interface CodeBlockProps {
  code: string;
  lang: string;
  /** How many marks that can begin or end code the answer contains before this block. */
  codeMarks: number;
  /** More of the code is still arriving. */
  isOpen: boolean;
}

/** Shows code from an answer, with a button that copies it, and for Python and HTML also one that runs it. */
export function CodeBlock({ code: writtenCode, lang, codeMarks, isOpen }: CodeBlockProps) {
  const { messageId, isGrowing, isReadOnly, onRunHtml, programNumbers } = use(AnswerFactsContext);
  const programNumber = lang === 'python' ? programNumbers.get(codeMarks) : undefined;
  const { run, start } = useCodeRun(messageId, programNumber);
  const codeStyle = userStore((state) => state.user?.settings?.codeBlockStyle || 'auto');
  const block = useRef<HTMLDivElement>(null);
  const code = removeDirectionMarks(writtenCode);
  const shownCode = code.trimEnd();
  const colors = useCodeColors(block, shownCode, lang, !isGrowing);
  const languageClass = `language-${lang || 'text'}`;

  const canRunPython = programNumber !== undefined && messageId !== undefined && !isReadOnly;
  return (
    <div ref={block} dir="ltr" className={`code-block-wrapper ${styles.block}`} data-code-style={codeStyle}>
      <div className={styles.head}>
        <span className={styles.language}>{limitRenderCost(lang || 'text')}</span>
        <div className={`custom-buttons-container ${styles.buttons}`}>
          {lang === 'html' && !isOpen && onRunHtml && <RunButton onClick={() => onRunHtml(code)} />}
          {canRunPython && <RunButton onClick={start} isRunning={run?.isRunning} />}
          <CopyButton text={code} />
        </div>
      </div>
      <pre ref={makeFocusableIfScrollable} className={`${languageClass} ${styles.code}`} translate="no">
        <code className={languageClass}>
          {splitCodeIntoChunks(shownCode).map((chunk, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: chunks never change places.
            <CodeChunk key={place} text={chunk} markup={colors?.[place]} />
          ))}
        </code>
      </pre>
      {isOpen && (
        <div aria-hidden="true" className={styles.unfinished}>
          {TO_BE_CONTINUED_TEXT}
        </div>
      )}
      {run && <Output run={run} />}
    </div>
  );
}

const CodeChunk = memo(function CodeChunk({ text, markup }: { text: string; markup?: string }) {
  if (markup === undefined) return <span className={styles.chunk}>{text}</span>;
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the highlighter escapes the code and adds only its spans.
  return <span className={styles.chunk} dangerouslySetInnerHTML={{ __html: markup }} />;
});

function RunButton({ onClick, isRunning = false }: { onClick: () => void; isRunning?: boolean }) {
  const { t } = useLanguage();
  return (
    // Not `disabled`, because a disabled button loses the focus.
    <button
      type="button"
      className={styles.run}
      aria-disabled={isRunning}
      aria-busy={isRunning}
      onClick={() => !isRunning && onClick()}
    >
      {isRunning && <span className={styles.spinner} />}
      <span className={styles.runLabel}>{t('common:run')}</span>
    </button>
  );
}

function CopyButton({ text }: { text: string }) {
  const { t } = useLanguage();
  const { isCopied, copy } = useCopy(() => text);
  return (
    <button type="button" className={styles.copy} aria-label={t('chat:copy')} onClick={copy}>
      {isCopied ? <CheckSquircleIcon size={16} /> : <CopyIcon size={16} color="currentColor" />}
    </button>
  );
}

function Output({ run: { isRunning, output } }: { run: CodeRun }) {
  const { t } = useLanguage();
  const place = useRef<HTMLOutputElement>(null);

  // The output of a long program is far below its button, so it is scrolled into view.
  // biome-ignore lint/correctness/useExhaustiveDependencies: new output may need more room.
  useEffect(() => {
    place.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [output]);

  const isSilent = output && !output.stdout && !output.stderr && (output.stdout ?? output.stderr) !== undefined;
  return (
    <output ref={place} className={styles.output}>
      {isRunning && t('common:loading')}
      {output?.stdout && <div>{limitRenderCost(output.stdout)}</div>}
      {output?.stderr && <div className={styles.failure}>{limitRenderCost(output.stderr)}</div>}
      {isSilent && <em className={styles.silent}>{t('common:code_executed_no_output')}</em>}
    </output>
  );
}
