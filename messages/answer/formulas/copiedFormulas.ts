// A formula is drawn of many small pieces, and once more for screen readers. Copied, each would be a line of its own, so
// its TeX takes its place while the browser copies: paragraphs, lists and the cells of tables stay what they are.

export function copyFormulasAsTex(): void {
  const selection = getSelection();
  if (!selection || selection.isCollapsed) return;
  selectWhole(selection.getRangeAt(0));
  const formulas = [...document.querySelectorAll('.katex')].filter((formula) => selection.containsNode(formula, true));
  if (formulas.length === 0) return;

  const texts = formulas.map((formula) => {
    const marks = formula.parentElement?.classList.contains('katex-display') ? '$$' : '$';
    const text = new Text(`${marks}${formula.querySelector('annotation')?.textContent}${marks}`);
    takePlaceOf(formula, text);
    return text;
  });
  // Before the next frame, so that nobody sees it.
  requestAnimationFrame(() => {
    for (const [place, formula] of formulas.entries()) takePlaceOf(texts[place] as Text, formula);
  });
}

/** Unlike `replaceWith`, it stays within a selection that ends right behind it. */
function takePlaceOf(old: ChildNode, next: ChildNode): void {
  old.before(next);
  old.remove();
}

/** Half a formula is copied as the whole; one that a triple click on the line above only touches isn't copied at all. */
function selectWhole(range: Range): void {
  const first = formulaOf(range.startContainer);
  const last = formulaOf(range.endContainer);
  const [head, tail] = [range.cloneRange(), range.cloneRange()];
  if (first) {
    head.setEndAfter(first);
    if (head.toString()) range.setStartBefore(first);
    else range.setStartAfter(first);
  }
  if (last) {
    tail.setStartBefore(last);
    if (tail.toString()) range.setEndAfter(last);
    else range.setEndBefore(last);
  }
}

const formulaOf = (node: Node) => (node instanceof Element ? node : node.parentElement)?.closest('.katex');
