// Copies messages for other programs: their text and structure, without colours and buttons. E-mails and documents take
// the markup, and other programs take the plain text.
import styles from '../AnswerText.module.css';
import { isMisleadingLabel } from '../webAddress';
import { plainTextOf } from './plainText';

/** Elements that a copied part still needs around it when the selection lies within one of them. */
const NEEDED_PARENTS = 'ol, ul, table, thead, tbody, tr, a, strong, em, s, u, sub, sup, mark, kbd, code, span';
const UNSEEN = `button, svg, wbr, img[alt=""], [data-dots], .${styles.sources}[hidden], .code-block-wrapper > :not(pre, output)`;
const KEPT_ATTRIBUTES = new Set(['href', 'start', 'value', 'align', 'colspan', 'dir', 'src', 'alt']);
/**
 * Elements that are removed from the copy when they are empty. The selection often touches the next element without
 * containing any of its text.
 */
const REMOVED_WHEN_EMPTY = 'p, h1, h2, h3, h4, h5, h6, li, ul, ol, tr, blockquote, pre, header, div, a';

/** Returns the markup of an answer for its copy button, without source numbers and the list of sources at its end. */
export function markupOfAnswer(message: Element): string | undefined {
  const answer = message.querySelector(`.${styles.answer}`)?.cloneNode(true) as Element | undefined;
  return answer && simplify(answer, removeSources).innerHTML;
}

function removeSources(answer: Element): void {
  for (const number of answer.querySelectorAll(`.${styles.sourceNumber}`)) {
    const before = number.previousSibling;
    if (before instanceof Text) before.data = before.data.replace(/ $/, '');
    number.remove();
  }
  const list = [...answer.querySelectorAll(`.${styles.sourceBox}`)].at(-1);
  if (list && isLast(list, answer)) list.remove();
  for (const folded of answer.querySelectorAll(`.${styles.sources}`)) folded.removeAttribute('hidden');
  for (const output of answer.querySelectorAll('output')) output.remove();
}

function isLast(element: Element, whole: Element): boolean {
  const rest = new Range();
  rest.selectNodeContents(whole);
  rest.setStartAfter(element);
  return rest.toString().trim() === '';
}

/**
 * Copies a selection that contains a part of an answer. The browser's own copy would lose the numbers of lists, the
 * ends of long addresses and all formulas. But a selection within a code block is copied by the browser itself.
 */
export function copySelection(event: ClipboardEvent): void {
  const selection = getSelection();
  const isField = (event.target as Element).matches?.('input, textarea');
  if (!event.clipboardData || !selection || selection.isCollapsed || isField) return;
  // In Firefox the user can select several ranges.
  const ranges = Array.from({ length: selection.rangeCount }, (_, place) => selection.getRangeAt(place));
  const isCode = ranges.every((range) => elementOf(range.commonAncestorContainer).closest('pre'));
  const stretches = isCode ? [] : ranges.flatMap(copySelectedParts);
  if (stretches.length === 0) return;
  event.clipboardData.setData('text/html', stretches.map(({ innerHTML }) => innerHTML).join(''));
  event.clipboardData.setData('text/plain', stretches.map(plainTextOf).join('\n\n'));
  event.preventDefault();
}

/** Copies the selected part of each message. Returns an empty list if the selection contains no part of an answer. */
function copySelectedParts(range: Range): Element[] {
  const touched = (css: string) =>
    [...document.querySelectorAll(css)].filter((element) => range.intersectsNode(element));
  if (touched(`[data-message-id] .${styles.answer}`).length === 0) return [];
  return touched('[data-message-id]')
    .map((message) => simplify(cutOut(range, message)))
    .filter((stretch) => stretch.hasChildNodes());
}

function cutOut(selected: Range, message: Element): Element {
  const range = selected.cloneRange();
  if (!message.contains(range.startContainer)) range.setStart(message, 0);
  if (!message.contains(range.endContainer)) range.setEnd(message, message.childNodes.length);
  takeWholeFormulas(range);

  let stretch: Node = range.cloneContents();
  let around = elementOf(range.commonAncestorContainer);
  const isInAnswer = around.closest(`.${styles.answer}`) !== null;
  for (; around.matches(NEEDED_PARENTS); around = around.parentElement as Element) {
    const shell = around.cloneNode(false) as Element;
    shell.append(stretch);
    stretch = shell;
  }
  const whole = document.createElement('div');
  whole.append(stretch);
  // On our page, only styles separate the name and date of a message from its text. Other programs don't have these
  // styles, so the name and the date become blocks of their own here.
  const outside = isInAnswer ? [] : whole.querySelectorAll(`span:not(.${styles.answer} span, p span)`);
  for (const part of outside) rename(part, 'div');
  // The name of a message's author is a heading only for screen readers.
  for (const name of whole.querySelectorAll('header > h2')) rename(name, 'b');
  return whole;
}

/**
 * Extends the copied range to whole formulas. But a formula is left out if the range only touches it, as after a triple
 * click on the line above.
 */
function takeWholeFormulas(range: Range): void {
  const first = formulaOf(range.startContainer);
  const last = formulaOf(range.endContainer);
  if (first) {
    const head = range.cloneRange();
    head.setEndAfter(first);
    if (head.toString()) range.setStartBefore(first);
    else range.setStartAfter(first);
  }
  if (last) {
    const tail = range.cloneRange();
    tail.setStartBefore(last);
    if (tail.toString()) range.setEndAfter(last);
    else range.setEndBefore(last);
  }
}

const elementOf = (node: Node): Element => (node instanceof Element ? node : (node.parentElement as Element));
const formulaOf = (node: Node) => elementOf(node).closest('.katex');

/** Reduces copied markup to what other programs can use. */
function simplify(stretch: Element, takeOff?: (stretch: Element) => void): Element {
  // Until all changes are made, remove `dir="auto"`. Otherwise the browser would determine the text direction again
  // after each change.
  const undirected = stretch.querySelectorAll<HTMLElement>('[dir="auto"]');
  for (const element of undirected) element.dir = '';

  takeOff?.(stretch);
  for (const element of stretch.querySelectorAll(UNSEEN)) element.remove();
  for (const formula of stretch.querySelectorAll('.katex, [data-pending]')) formula.replaceWith(texOf(formula));
  // Replace coloured code by its plain text, because the colours need thousands of spans.
  for (const code of stretch.querySelectorAll('pre code')) code.textContent = `${code.textContent}`;
  for (const heading of stretch.querySelectorAll<HTMLElement>('[data-level]')) {
    rename(heading, `h${Math.min(Number(heading.dataset.level), 6)}`);
  }
  for (const list of stretch.querySelectorAll(`.${styles.sources}`)) {
    for (const item of list.children) rename(item, 'div');
    rename(list, 'div');
  }
  for (const label of stretch.querySelectorAll<HTMLElement>('[data-href]')) label.replaceWith(linkOf(label));
  for (const span of stretch.querySelectorAll('span')) span.replaceWith(contentOf(span));
  stretch.normalize();
  breakLines(stretch);

  for (const element of [...stretch.querySelectorAll('*')].reverse()) {
    for (const { name } of [...element.attributes]) if (!KEPT_ATTRIBUTES.has(name)) element.removeAttribute(name);
    const isEmpty =
      element.matches(REMOVED_WHEN_EMPTY) && !element.textContent?.trim() && !element.querySelector('img, hr');
    if (isEmpty) element.remove();
  }
  // In an e-mail, a paragraph within each list item would cause blank lines between the items.
  for (const text of stretch.querySelectorAll('li > p:only-of-type')) text.replaceWith(contentOf(text));
  for (const element of undirected) element.dir = 'auto';
  for (const table of stretch.querySelectorAll('table')) {
    table.border = '1';
    table.style.borderCollapse = 'collapse';
    // Otherwise a spreadsheet begins a new row at each line break. `style` would drop a property that only Excel knows.
    for (const lineBreak of table.querySelectorAll('br')) {
      lineBreak.setAttribute('style', 'mso-data-placement:same-cell');
    }
  }
  return stretch;
}

function texOf(formula: Element): string {
  const pending = formula.getAttribute('data-pending');
  if (pending !== null) return pending;
  const marks = formula.parentElement?.classList.contains('katex-display') ? '$$' : '$';
  const tex = formula.querySelector('annotation')?.textContent?.trim().replaceAll('\u00a0', ' ');
  return `${marks}${tex}${marks}`;
}

/** Returns the link for a label that can't be clicked on our page. Its address replaces a misleading label. */
function linkOf(label: HTMLElement): Element {
  const { href = '' } = label.dataset;
  const link = document.createElement('a');
  link.setAttribute('href', href);
  link.append(isMisleadingLabel(label.textContent, href) ? href : contentOf(label));
  return link;
}

function rename(element: Element, name: string): void {
  const renamed = document.createElement(name);
  renamed.append(contentOf(element));
  element.replaceWith(renamed);
}

/** Moves an element's child nodes into a fragment. One by one, because a call can't take thousands of arguments. */
function contentOf(element: Element): DocumentFragment {
  const content = new DocumentFragment();
  while (element.firstChild) content.append(element.firstChild);
  return content;
}

/** Replaces line breaks by `<br>`. Our styles keep the lines apart, but in an e-mail they would run together. */
function breakLines(stretch: Element): void {
  const texts = document.createTreeWalker(stretch, NodeFilter.SHOW_TEXT);
  const withLines: Text[] = [];
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (text.data.includes('\n') && !text.parentElement?.closest('pre')) withLines.push(text);
  }
  for (const text of withLines) {
    const [first = '', ...others] = text.data.split('\n');
    const lines = new DocumentFragment();
    lines.append(first);
    for (const line of others) lines.append(document.createElement('br'), line);
    text.replaceWith(lines);
  }
}
