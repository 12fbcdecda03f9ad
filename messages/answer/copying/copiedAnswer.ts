// What other programs get of the drawn messages: their words and how these are built, without colours and buttons.
// Letters and documents take it as markup, everything else as plain text.
import styles from '../AnswerText.module.css';
import { plainTextOf } from './plainText';

/** What a stretch that lies within them can't do without. */
const SHELLS = 'ol, ul, table, thead, tbody, tr, a, strong, em, s, u, sub, sup, mark, kbd, code, span';
const UNSEEN = `button, svg, wbr, img[alt=""], [data-dots], .${styles.sources}[hidden], .code-block-wrapper > :not(pre, output)`;
const KEPT_ATTRIBUTES = new Set(['href', 'start', 'value', 'align', 'colspan', 'dir', 'src', 'alt']);
/** A selection often touches the next of them without taking anything of it. */
const NEVER_EMPTY = 'p, h1, h2, h3, h4, h5, h6, li, ul, ol, tr, blockquote, pre, header, div, a';

/** The whole answer as its copy button gives it: without the numbers and the list of its sources. */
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

/** The browser's own copy of an answer would lose the numbers of lists, the ends of long addresses and all formulas. */
export function copySelection(event: ClipboardEvent): void {
  const selection = getSelection();
  const isField = (event.target as Element).matches?.('input, textarea');
  if (!event.clipboardData || !selection || selection.isCollapsed || isField) return;
  // Firefox has several.
  const ranges = Array.from({ length: selection.rangeCount }, (_, place) => selection.getRangeAt(place));
  const isCode = ranges.every((range) => elementOf(range.commonAncestorContainer).closest('pre'));
  const stretches = isCode ? [] : ranges.flatMap(stretchesOf);
  if (stretches.length === 0) return;
  event.clipboardData.setData('text/html', stretches.map(({ innerHTML }) => innerHTML).join(''));
  event.clipboardData.setData('text/plain', stretches.map(plainTextOf).join('\n\n'));
  event.preventDefault();
}

/** One for each message, if there is an answer among them. */
function stretchesOf(range: Range): Element[] {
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
  for (; around.matches(SHELLS); around = around.parentElement as Element) {
    const shell = around.cloneNode(false) as Element;
    shell.append(stretch);
    stretch = shell;
  }
  const whole = document.createElement('div');
  whole.append(stretch);
  // Names and dates stand apart by their style alone.
  const outside = isInAnswer ? [] : whole.querySelectorAll(`span:not(.${styles.answer} span)`);
  for (const part of outside) rename(part, 'div');
  return whole;
}

/** Half a formula is copied as the whole; one that a triple click on the line above only touches isn't copied at all. */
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

/** Leaves of a copied stretch what other programs can use. */
function simplify(stretch: Element, takeOff?: (stretch: Element) => void): Element {
  // The browser would look for it anew with each change within them.
  const undirected = stretch.querySelectorAll<HTMLElement>('[dir="auto"]');
  for (const element of undirected) element.dir = '';

  takeOff?.(stretch);
  for (const element of stretch.querySelectorAll(UNSEEN)) element.remove();
  for (const formula of stretch.querySelectorAll('.katex, [data-pending]')) formula.replaceWith(texOf(formula));
  // Its colours are spans by the thousand.
  for (const code of stretch.querySelectorAll('pre code')) code.textContent = `${code.textContent}`;
  for (const heading of stretch.querySelectorAll<HTMLElement>('[data-level]')) {
    rename(heading, `h${Math.min(Number(heading.dataset.level), 6)}`);
  }
  for (const list of stretch.querySelectorAll(`.${styles.sources}`)) {
    for (const item of list.children) rename(item, 'div');
    rename(list, 'div');
  }
  for (const span of stretch.querySelectorAll('span')) span.replaceWith(contentOf(span));
  stretch.normalize();
  breakLines(stretch);

  for (const element of [...stretch.querySelectorAll('*')].reverse()) {
    for (const { name } of [...element.attributes]) if (!KEPT_ATTRIBUTES.has(name)) element.removeAttribute(name);
    const isEmpty = element.matches(NEVER_EMPTY) && !element.textContent?.trim() && !element.querySelector('img, hr');
    if (isEmpty) element.remove();
  }
  // In a letter it would set each point apart by a blank line.
  for (const text of stretch.querySelectorAll('li > p:only-of-type')) text.replaceWith(contentOf(text));
  for (const element of undirected) element.dir = 'auto';
  for (const table of stretch.querySelectorAll('table')) {
    table.border = '1';
    table.style.borderCollapse = 'collapse';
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

function rename(element: Element, name: string): void {
  const renamed = document.createElement(name);
  renamed.append(contentOf(element));
  element.replaceWith(renamed);
}

/** Takes it out, one by one: there may be more than a function takes arguments. */
function contentOf(element: Element): DocumentFragment {
  const content = new DocumentFragment();
  while (element.firstChild) content.append(element.firstChild);
  return content;
}

/** Our styles keep the lines of a paragraph apart; in a letter they would run together. */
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
