// Keeps pages working while the browser translates them. The translator replaces text nodes by <font> elements, but
// React still holds the text nodes: it changes them, removes them, and inserts elements before them.

/** The element that the translator has put in the place of a text node. */
const translations = new WeakMap<Node, ChildNode>();

/**
 * Lets React's changes to a replaced text node reach the page. Without this function, a changed text would keep its old
 * words, and inserting or removing an element beside a text would end the page with an error. If a translator works in
 * another way, and the place of a text is unknown, the new element is inserted last.
 */
export function updateTranslatedTexts(): void {
  const { insertBefore, removeChild } = Node.prototype;
  const findChild = (parent: Node, child: Node) => {
    const shown = child.parentNode === parent ? child : translations.get(child);
    return shown?.parentNode === parent ? shown : undefined;
  };

  Node.prototype.insertBefore = function <Inserted extends Node>(this: Node, node: Inserted, next: Node | null) {
    return insertBefore.call(this, node, (next && findChild(this, next)) ?? null) as Inserted;
  };
  Node.prototype.removeChild = function <Removed extends Node>(this: Node, child: Removed) {
    const shown = findChild(this, child);
    if (shown) removeChild.call(this, shown);
    return child;
  };

  const observer = new MutationObserver((changes) => {
    for (const { target, addedNodes, removedNodes, previousSibling } of changes) {
      // React has changed a text node that isn't on the page any more. The translator will translate the new text.
      if (!target.isConnected) translations.get(target)?.replaceWith(target);
      const [text] = removedNodes;
      const translation = addedNodes[0] ?? previousSibling;
      if (!(text instanceof Text) || translation?.nodeName !== 'FONT') continue;
      translations.set(text, translation as ChildNode);
      observer.observe(text, { characterData: true });
    }
  });
  observer.observe(document, { childList: true, subtree: true });
}
