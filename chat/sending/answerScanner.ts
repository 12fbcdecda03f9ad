// Finds JSON objects in a text that arrives in pieces, wherever the pieces are cut.
const QUOTE = 0x22;
const BACKSLASH = 0x5c;
const OPENING = 0x7b;
const CLOSING = 0x7d;

interface ObjectScanner {
  /** Returns the objects that this piece completes. Reads each character only once, however long its object is. */
  push: (piece: string) => unknown[];
}

/** Creates a scanner that returns each JSON object as soon as its last piece has arrived. */
export function createObjectScanner(): ObjectScanner {
  /** The beginning of an object that isn't complete yet, in pieces. */
  let begun: string[] = [];
  let depth = 0;
  let isFresh = false;
  let isInString = false;
  let isEscaped = false;

  return {
    push(piece) {
      const found: unknown[] = [];
      let start = 0;
      for (let index = 0; index < piece.length; index++) {
        const character = piece.charCodeAt(index);

        if (isFresh && !isBlank(character)) {
          isFresh = false;
          // An object begins with a key or is empty. Otherwise the brace is part of other text.
          if (character !== QUOTE && character !== CLOSING) depth = 0;
        }

        if (isInString) {
          if (isEscaped) isEscaped = false;
          else if (character === BACKSLASH) isEscaped = true;
          else if (character === QUOTE) isInString = false;
        } else if (character === OPENING) {
          if (depth === 0) {
            begun = [];
            start = index;
            isFresh = true;
          }
          depth++;
        } else if (depth === 0) {
          // Text between objects is ignored.
        } else if (character === QUOTE) {
          isInString = true;
        } else if (character === CLOSING) {
          depth--;
          if (depth === 0) found.push(...readObject(begun.join('') + piece.slice(start, index + 1)));
        }
      }
      if (depth > 0) begun.push(piece.slice(start));
      return found;
    },
  };
}

const isBlank = (character: number): boolean => character <= 0x20;

function readObject(text: string): unknown[] {
  try {
    return [JSON.parse(text)];
  } catch {
    return [];
  }
}
